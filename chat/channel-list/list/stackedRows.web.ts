export const stackedRows = {
  // A flex column lays all its rows out again whenever one is added; a block only the new one.
  display: 'block',
  // Or the browser would follow a row in sight when a new message moves it to the top.
  overflowAnchor: 'none',
};
