export * from './creatorApi';
export { useCreatorBots } from './useCreatorBots';
export { creatorAccountQuery, useCreatorProfile } from './useCreatorProfile';
