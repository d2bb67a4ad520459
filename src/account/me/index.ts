export { ProfileScreen } from './ProfileScreen';
export * from './onlineStatus';
