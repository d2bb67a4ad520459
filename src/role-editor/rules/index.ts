export * from './formIssues';
export * from './creatorName';
export * from './fields';
export * from './roleContent';
export * from './switchMode';
