export { chatStyleFor } from '../chatStyle';
export { Bar, BarButton } from '../ui/Bar';
export { Button } from '../ui/Button';
export { Field } from '../ui/Field';
export { C } from '../ui/palette';
export { Err, P, Title } from '../ui/text';
