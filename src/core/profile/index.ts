export * from './onlineStatus';
export * from './profileApi';
export { getTascalId, getUserId } from './storedIds';
export { resetProfileLoaded } from './useSetAnalyticsUserId';
export { useProfile } from './useProfile';
