/** The props with which a link answers the Enter key. A phone has none. */
export const linkKeyProps: object = {};
