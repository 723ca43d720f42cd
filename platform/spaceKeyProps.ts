/** The props with which a checkbox answers the space bar. A phone needs none. */
export const spaceKeyProps: object = {};
