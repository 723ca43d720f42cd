import './providers/prepareProcess';

export * from './providers/bindings/public';
export * from './providers/i18n/public';
export * from './providers/icons/public';
export * from './providers/names/public';
export * from './providers/public';
export * from './providers/theme/public';
export * from './screens/public';
