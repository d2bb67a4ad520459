export {
  markInteractionAsSeen,
  markMomentsAsSeen,
  useMomentsNotifications,
} from './useMomentsNotifications';
