/*
 * Loads the chat script, then registers a chat for the player's bots with the session. Later
 * changes of language replace the script of that same chat.
 */
import type { BattleSession } from '#app/battle/session/battle-session';
import { AiTeammateChat } from '#app/caster/chat/ai-teammate-chat';
import { loadChatScript } from '#app/caster/script/script';
import { i18n } from '#ui/language/i18n';

/** Adds the chat of the player's bots to a battle, in the player's language. */
export async function joinTeammateChat(session: BattleSession): Promise<void> {
  const { placeNameMap, platform } = session.client;
  const script = await loadChatScript(i18n.getLocale());
  // If the battle ended during the loading, no listener is left behind.
  if (session.disposed) return;
  const chat = new AiTeammateChat(placeNameMap, () => platform.now(), script);
  session.companions.teammateChat = chat;
  session.untilDisposed(
    i18n.onChange((locale) => void loadChatScript(locale).then((other) => chat.setScript(other))),
  );
}
