export * from './creatorApi';
export { useCreatorBots } from './useCreatorBots';
export { useCreatorProfile } from './useCreatorProfile';
