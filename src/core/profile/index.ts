export * from './onlineStatus';
export * from './profileApi';
export { getTascalId, getUserId } from './storedIds';
export { profileQuery, resetProfileLoaded } from './profileQuery';
export { useProfile } from './useProfile';
