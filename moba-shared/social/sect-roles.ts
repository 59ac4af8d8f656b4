/** A higher `rank` means more authority. */
export const SECT_ROLES = {
  leader: { zh: '宗主', en: 'Leader', rank: 4 },
  vice_leader: { zh: '副宗主', en: 'Vice Leader', rank: 3 },
  elder: { zh: '长老', en: 'Elder', rank: 2 },
  disciple: { zh: '弟子', en: 'Disciple', rank: 1 },
} as const;

/**
 * Derived from the keys of the table, so a role added there joins this type too.
 */
export type SectRoleId = keyof typeof SECT_ROLES;
