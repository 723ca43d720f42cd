export * from './icons/public';
