/** A flex column lays all its rows out again whenever one is added; a block only the new one. */
export const stackedRows = { display: 'block' };
