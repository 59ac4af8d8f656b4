const ID = { segment: 0x18538067, info: 0x1549a966, timeScale: 0x2ad7b1, duration: 0x4489 };
const HEAD_BYTES = 1024;
const USUAL_TICK_NS = 1e6;

interface Element {
  id: number;
  at: number;
  dataAt: number;
  /** Infinity if the recorder did not know the length. */
  end: number;
}

/**
 * Adds the length to a WebM file. Recorders cannot write it while they are recording, and without it players
 * show no length and cannot seek well. Other files are returned unchanged.
 */
export async function withKnownLength(film: Blob, seconds: number): Promise<Blob> {
  if (!film.type.startsWith('video/webm')) return film;
  const head = new Uint8Array(await film.slice(0, HEAD_BYTES).arrayBuffer());
  const segment = elementsOf(head, 0, head.length).find(({ id }) => id === ID.segment);
  if (segment?.end !== Infinity) return film;
  const info = elementsOf(head, segment.dataAt, head.length).find(({ id }) => id === ID.info);
  if (!info || info.end > head.length) return film;

  const fields = elementsOf(head, info.dataAt, info.end).filter(({ id }) => id !== ID.duration);
  const scale = fields.find(({ id }) => id === ID.timeScale);
  const tickNs = scale ? numberOf(head.subarray(scale.dataAt, scale.end)) : USUAL_TICK_NS;
  const duration = new DataView(new ArrayBuffer(11));
  duration.setUint16(0, ID.duration);
  duration.setUint8(2, 0x88);
  duration.setFloat64(3, (seconds * 1e9) / tickNs);
  const content = new Blob([...fields.map(({ at, end }) => head.subarray(at, end)), duration]);
  const opening = new DataView(new ArrayBuffer(6));
  opening.setUint32(0, ID.info);
  opening.setUint16(4, 0x4000 | content.size);
  return new Blob([film.slice(0, info.at), opening, content, film.slice(info.end)], { type: film.type });
}

/** Ids and sizes have a variable width, given by the number of zero bits at their beginning. */
function elementsOf(bytes: Uint8Array, from: number, to: number): Element[] {
  const widthAt = (at: number) => Math.clz32(bytes[at] ?? 0) - 23;
  const elements: Element[] = [];
  for (let at = from; at < to; at = elements.at(-1)!.end) {
    const sizeAt = at + widthAt(at);
    const width = widthAt(sizeAt);
    const dataAt = sizeAt + width;
    const size = bytes.slice(sizeAt, dataAt).map((byte, index) => (index ? byte : byte & (0xff >> width)));
    const isOpen = size.every((byte, index) => byte === (index ? 0xff : 0xff >> width));
    elements.push({
      id: numberOf(bytes.subarray(at, sizeAt)),
      at,
      dataAt,
      end: isOpen ? Infinity : dataAt + numberOf(size),
    });
  }
  return elements;
}

function numberOf(bytes: Uint8Array): number {
  return bytes.reduce((sum, byte) => sum * 256 + byte, 0);
}
