/** Props for a modal, so that what happens in it does not reach the views that drew it. A phone's keeps its touches. */
export const keepsEvents: object = {};
