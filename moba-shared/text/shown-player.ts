import { translate } from '#shared/text/translate';

/** Hosts name their bots in Chinese. People are shown by the name that they typed. */
export function shownPlayerName(name: string, isBot?: boolean): string {
  return isBot ? translate(name) : name;
}
