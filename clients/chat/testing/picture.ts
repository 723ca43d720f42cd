const HEADER_BYTES = 54;

/** A soft gradient of that shape as a `data:` address, a tiny bitmap that a browser draws without any server. */
export function picture(seed = 1, width = 1200, height = 900): string {
  // Rows of a bitmap are padded to four bytes, which 24 columns fill exactly.
  const columns = 24;
  const rows = Math.max(1, Math.round((columns * height) / width));
  const bytes = new Uint8Array(HEADER_BYTES + columns * rows * 3);
  const header = new DataView(bytes.buffer);
  bytes.set([0x42, 0x4d]);
  const fields = { 2: bytes.length, 10: HEADER_BYTES, 14: 40, 18: columns, 22: rows, 26: 1 + (24 << 16) };
  for (const [offset, value] of Object.entries(fields)) header.setUint32(Number(offset), value, true);
  for (let index = 0; index < columns * rows * 3; index++) {
    const pixel = Math.floor(index / 3);
    const slope = (pixel % columns) / columns + pixel / columns / rows;
    bytes[HEADER_BYTES + index] = 150 + 70 * Math.sin(seed * 1.7 + (index % 3) * 2.1 + slope);
  }
  return `data:image/bmp;base64,${btoa(String.fromCharCode(...bytes))}`;
}
