export * from './onlineStatus';
export * from './profileApi';
export { getTascalId, getUserId } from './storedIds';
export { resetProfileLoaded } from './useIdentifyUser';
export { useProfile } from './useProfile';
