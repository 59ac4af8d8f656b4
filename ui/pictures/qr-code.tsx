/*
 * Encodes a text as a QR code and draws all its dark modules as one black path on a white square.
 * The path is kept until the text changes, so a new size or label does not encode again.
 */
import { create } from 'qrcode';
import { useMemo } from 'react';
import { square } from '#ui/theme/rem';

/** Scanners need an empty margin of this many modules around the code. */
const MARGIN = 2;

export function QrCode({ text, size, label }: { text: string; size: number; label: string }) {
  const { side, path } = useMemo(() => {
    const { size: across, data } = create(text, { errorCorrectionLevel: 'M' }).modules;
    // `data` runs row by row. With 21 modules across, index 22 is column 1 of row 1 and starts at
    // "M3 3" after the margin.
    const squares = Array.from(data, (isDark, at) =>
      isDark ? `M${MARGIN + (at % across)} ${MARGIN + Math.floor(at / across)}h1v1h-1z` : '',
    );
    return { side: across + 2 * MARGIN, path: squares.join('') };
  }, [text]);
  return (
    <svg
      viewBox={`0 0 ${side} ${side}`}
      style={square(size)}
      role="img"
      aria-label={label}
      shapeRendering="crispEdges"
    >
      <rect width={side} height={side} fill="white" />
      <path d={path} fill="black" />
    </svg>
  );
}
