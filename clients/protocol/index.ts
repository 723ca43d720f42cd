export * from './circle';
export * from './events';
export * from './operations';
export * from './polls';
export * from './records';
export * from './time';
