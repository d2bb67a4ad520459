export * from './transferDecision';
export * from './transferPrompt';
