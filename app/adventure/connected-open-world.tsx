/*
 * Renders the open world with the shared adventure inputs, passed on unchanged.
 */
import { OpenWorldView } from '#adventure/open-world/open-world-view.tsx';
import { useAdventureInputs } from '#app/adventure/adventure-inputs';

export function ConnectedOpenWorld() {
  return <OpenWorldView {...useAdventureInputs()} />;
}
