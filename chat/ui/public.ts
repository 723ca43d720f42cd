export { Button, type ButtonProps } from './Button/Button';
export { type ButtonSize, buttonPadding, buttonSizes } from './Button/buttonSizes';
export { type ButtonStyles, useButtonStyles } from './Button/useButtonStyles';
export * from './icons/public';
