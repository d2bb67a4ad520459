export * from './onlineStatus';
export * from './profileApi';
export { getTascalId, getUserId } from './storedIds';
export { resetProfileLoaded } from './identifyUser';
export { profileQuery } from './profileQuery';
export { refetchProfile } from './saveProfile';
export { useProfile } from './useProfile';
