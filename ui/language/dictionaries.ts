import enAccount from './locales/en-US/account.json';
import enCommon from './locales/en-US/common.json';
import enContent from './locales/en-US/content.json';
import enError from './locales/en-US/error.json';
import enHud from './locales/en-US/hud.json';
import enLobby from './locales/en-US/lobby.json';
import enMail from './locales/en-US/mail.json';
import enMatch from './locales/en-US/match.json';
import zhAccount from './locales/zh-CN/account.json';
import zhCommon from './locales/zh-CN/common.json';
import zhContent from './locales/zh-CN/content.json';
import zhError from './locales/zh-CN/error.json';
import zhHud from './locales/zh-CN/hud.json';
import zhLobby from './locales/zh-CN/lobby.json';
import zhMail from './locales/zh-CN/mail.json';
import zhMatch from './locales/zh-CN/match.json';

/** Both languages have the same keys with the same placeholders, which a test checks. */
export const DICTIONARIES: Record<'en-US' | 'zh-CN', Record<string, string>> = {
  'en-US': {
    ...enAccount,
    ...enCommon,
    ...enContent,
    ...enError,
    ...enHud,
    ...enLobby,
    ...enMail,
    ...enMatch,
  },
  'zh-CN': {
    ...zhAccount,
    ...zhCommon,
    ...zhContent,
    ...zhError,
    ...zhHud,
    ...zhLobby,
    ...zhMail,
    ...zhMatch,
  },
};
