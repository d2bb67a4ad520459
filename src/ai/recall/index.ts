export * from './recallPreview';
export * from './roleRecall';
export * from './unlockedRecalls';
export * from './roleRecallThoughts';
export * from './userRecall';
