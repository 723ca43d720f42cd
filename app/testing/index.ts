export { chatStyle } from '../chatStyle';
