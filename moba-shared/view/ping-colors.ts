import { type PingTable, PingType } from '#shared/wire/wire-enums';

/** The colour of each ping on the minimaps. */
export const PING_COLORS: PingTable<string> = {
  [PingType.Normal]: '#38bdf8',
  [PingType.Danger]: '#ef4444',
  [PingType.Missing]: '#facc15',
  [PingType.OnMyWay]: '#34d399',
  [PingType.Assist]: '#22d3ee',
  [PingType.Retreat]: '#f97316',
  [PingType.Attack]: '#fb7185',
  [PingType.Rally]: '#eab308',
};
