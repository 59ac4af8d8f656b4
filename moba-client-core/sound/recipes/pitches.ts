/* Frequencies in Hz. These are notes of the battle's music, so that all signals are in tune with it. */

export const D3 = 146.83;
export const G3 = 196;
export const A3 = 220;
export const C4 = 261.63;
export const D4 = 293.66;
export const F4 = 349.23;
export const G4 = 392;
export const A4 = 440;
export const C5 = 523.25;
export const D5 = 587.33;
export const F5 = 698.46;
export const G5 = 783.99;
export const A5 = 880;
export const C6 = 1046.5;
export const D6 = 1174.66;
export const F6 = 1396.91;
export const G6 = 1567.98;
export const A6 = 1760;
export const C7 = 2093;
export const D7 = 2349.32;
