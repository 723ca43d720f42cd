/** Resolves after the next paint. */
export const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
