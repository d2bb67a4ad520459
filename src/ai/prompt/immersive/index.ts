export * from './immersivePrompt';
export * from './promptTemplate';
