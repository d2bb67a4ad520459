export { CreateMoment } from '@/moments/create/CreateMoment';
export { MomentDetail } from '@/moments/detail/MomentDetail';
export { FriendsSelection } from '@/moments/friends/FriendsSelection';
export { PersonalFeed } from '@/moments/personal-feed/PersonalFeed';
export { MomentNotificationsScreen } from '@/moments/timeline/MomentNotificationsScreen';
