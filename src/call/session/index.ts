export * from './agentMessages';
export * from './aiConversationApi';
export * from './callDuration';
export * from './callTracking';
