import { isScripted, type WorldChatMessage } from '#adventure/world/catalog/chat-messages';
import { useI18n } from '#ui/language/use-i18n';

/** The speaker and the message. Only messages of the game itself are translated. */
export function ChatLine({ line }: { line: WorldChatMessage }) {
  const { translate } = useI18n();
  const tell = isScripted(line) ? translate : String;
  return (
    <>
      <b>{tell(line.sender)}</b> {tell(line.text)}
    </>
  );
}
