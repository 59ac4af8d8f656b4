/*
 * Turns a HUD layout into a prefixed line of text and back. Encoding packs widgets and controls
 * into rows, writes them as JSON under one-letter keys, and passes that through UTF-8 and base64;
 * decoding undoes these steps in reverse. Both directions depend on the same column order within a
 * row. Decoding only restores the shape and leaves the values to the layout normalizer.
 */
import { decodeBase64, encodeBase64 } from '#core/kernel/base64';
import { normalizeHudLayoutProfile } from '#shared/hud/hud-layout-cleaning';
import type { HudControlPlacement, HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import { fieldsOf } from '#shared/text/outside-values';
import { decodeUtf8, encodeUtf8 } from '#shared/wire/utf8';

const PREFIX = 'VRHUD1:';
const ROW_LENGTH = 6;

/** Encodes a layout as a line of text that players can share. */
export function encodeHudLayoutShareCode(profile: HudLayoutProfile): string {
  const controls = writeRows(profile.controls ?? {});
  const body = {
    d: profile.device,
    p: profile.preset,
    g: profile.gridSnapPct,
    w: writeRows(profile.widgets),
    c: controls.length > 0 ? controls : undefined,
  };
  return PREFIX + encodeBase64(encodeUtf8(JSON.stringify(body)));
}

/** Null if the text is not a share code. The content is validated like a stored layout. */
export function decodeHudLayoutShareCode(text: string): HudLayoutProfile | null {
  const body = readBody(text.trim());
  if (body === null) return null;
  const { d, g, w, c } = fieldsOf(body);
  // The preset named in the text is not read: a decoded layout counts as custom.
  const raw = { preset: 'custom', gridSnapPct: g, widgets: readRows(w), controls: readRows(c) };
  return normalizeHudLayoutProfile(raw, d === 'mobile' ? 'mobile' : 'pc');
}

function readBody(code: string): unknown {
  const bytes = code.startsWith(PREFIX) ? decodeBase64(code.slice(PREFIX.length)) : null;
  try {
    return bytes && JSON.parse(decodeUtf8(bytes, true));
  } catch {
    return null;
  }
}

function writeRows(placements: Partial<Record<string, HudControlPlacement>>): (string | number)[][] {
  // Two decimals keep the text short: 1.234 becomes 1.23. Positions are written as they are.
  const hundredths = (value: number) => Math.round(value * 100) / 100;
  return Object.entries(placements).flatMap(([id, place]) =>
    place
      ? [
          [
            id,
            Number(place.visible),
            place.xPct,
            place.yPct,
            hundredths(place.scale),
            hundredths(place.opacity),
          ],
        ]
      : [],
  );
}

function readRows(rows: unknown): Record<string, unknown> {
  if (!Array.isArray(rows)) return {};
  return Object.fromEntries(
    rows
      .filter(
        (row): row is unknown[] =>
          Array.isArray(row) && row.length >= ROW_LENGTH && typeof row[0] === 'string',
      )
      .map(([id, shown, ...values]) => {
        // Null is an object here too, so it becomes undefined rather than the 0 that Number(null)
        // would give. Columns after the sixth are dropped.
        const [xPct, yPct, scale, opacity] = values.map((value) =>
          typeof value === 'object' ? undefined : Number(value),
        );
        return [id, { xPct, yPct, scale, opacity, visible: shown !== 0 }];
      }),
  );
}
