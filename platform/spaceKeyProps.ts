/** The props with which a checkbox or radio button answers the space bar. A phone needs none. */
export const spaceKeyProps: object = {};
