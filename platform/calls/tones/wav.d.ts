declare module '*.wav' {
  /** An address in a browser, the number of an asset on a phone. */
  const source: string;
  export default source;
}
