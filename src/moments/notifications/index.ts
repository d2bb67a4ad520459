export { markInteractionAsSeen, markMomentsAsSeen } from './markAsSeen';
export { useMomentsNotifications } from './useMomentsNotifications';
