export * from './checks';
export * from './creatorName';
export * from './fields';
export { isDirty } from './isDirty';
export * from './roleContent';
export * from './switchMode';
