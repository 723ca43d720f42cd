export interface Point {
  x: number;
  y: number;
}

/** The little that each engine is steered by. Playwright steers only its own builds of them, not Debian's. */
export interface Driver {
  goTo(url: string): Promise<unknown>;
  /** Gives the awaited value of an expression in the page. */
  evaluate(expression: string): Promise<unknown>;
  mouseDown(at: Point): Promise<unknown>;
  mouseUp(): Promise<unknown>;
  /** A line break is the Enter key. */
  type(text: string): Promise<unknown>;
  /** Fills the page's file input. */
  chooseFile(file: string): Promise<unknown>;
  screenshot(): Promise<Uint8Array>;
  close(): Promise<unknown>;
}

/** Of a browser that keeps its data in a folder, and finds it there when it is opened again. */
export interface LastingDriver extends Driver {
  /** Ends the browser without a word, as a system does that needs its memory. */
  kill(): Promise<unknown>;
  /** Ends WebKit's process behind the databases, as an iPhone does while an app rests. */
  loseDatabases?(): Promise<unknown>;
  /** Leaves no room on the disk of the data. Gives what frees it. */
  fillDisk?(): () => void;
}
