export * from './recallPreview';
export * from './roleRecall';
export * from './roleRecallPeeks';
export * from './roleRecallThoughts';
export * from './userRecall';
