/*
 * Tells a player whether a username or a role name can be used, with a message in Chinese and
 * English. The rules stay in the two fault functions, and their codes pick the message here.
 */
import type { NameVerdict } from '#shared/account-api/accounts';
import type { Server } from '../frame/server';
import { roleNameFault } from '../roles/roles';
import { usernameFault } from './credentials';

const VERDICTS = {
  FREE: ['该名称可以使用', 'This name is available.'],
  USERNAME_INVALID: [
    '账号需为 4–20 位字母、数字或下划线',
    'Account name must be 4–20 letters, digits or underscores.',
  ],
  USERNAME_TAKEN: ['该账号名已被注册', 'This account name is already taken.'],
  ROLE_NAME_INVALID: [
    '道号需 2–12 个字符，不能是纯数字或包含特殊符号',
    'Names must be 2–12 characters, not only digits, and without symbols.',
  ],
  ROLE_NAME_TAKEN: ['该道号已被使用', 'This name is already taken.'],
} as const;

export function checkName(server: Server, kind: 'username' | 'role', name: string): NameVerdict {
  const fault = kind === 'username' ? usernameFault(server, name) : roleNameFault(server, name);
  // No fault selects the FREE messages, so each fault code must be a key of VERDICTS.
  const [messageZh, messageEn] = VERDICTS[fault ?? 'FREE'];
  return { valid: !fault, messageZh, messageEn };
}
