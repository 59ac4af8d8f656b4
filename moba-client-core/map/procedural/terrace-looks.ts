import type { StoneLook } from '#client/map/procedural/stone-mesh';
import type { PlayTeam } from '#core/model/basics';

/** The kinds of stone in the yards of a base. */
export interface TerraceLooks {
  /** Visible between the slabs. */
  floor: StoneLook;
  /** Slabs alternate between these. */
  slabs: readonly StoneLook[];
  /** The round stone in the centre of a yard. */
  heart: StoneLook;
  rim: StoneLook;
  inlay: StoneLook;
  /** Tint of carved ornaments. */
  ornament: number;
}

const marble = (tint: number): StoneLook => ({ side: 'marble', top: 'marble', tint });

export const TERRACE_LOOKS: Readonly<Record<PlayTeam, TerraceLooks>> = {
  blue: {
    floor: marble(0x4c635c),
    slabs: [0xa6b0a0, 0x9aa798, 0xaeb5a2, 0x96a496, 0xa2ad9c].map(marble),
    heart: marble(0x1f7468),
    rim: marble(0x2c8a7a),
    inlay: marble(0xe0ab42),
    ornament: 0xe4e8dc,
  },
  red: {
    floor: marble(0x33262b),
    slabs: [0x75616a, 0x6a575f, 0x7c676a, 0x66545c, 0x715d63].map(marble),
    heart: marble(0x8f2a20),
    rim: marble(0xb8382a),
    inlay: marble(0xdf9a45),
    ornament: 0x8d5148,
  },
};
