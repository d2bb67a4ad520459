export * from './onlineStatus';
export * from './profileApi';
export { getTascalId, getUserId } from './storedIds';
export { resetProfileLoaded, useProfile } from './useProfile';
