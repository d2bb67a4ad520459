/** Components that the user can open with one press on the first page. Loaded in the background. */
export { VerifyCode } from '@/account/verify-code/VerifyCode';
export { ProfileScreen } from '@/account/me';
export { Chat } from '@/chat';
export { DiscoverRolesTab } from '@/discover-role';
export { MomentsTab } from '@/moments';
export { ContactMenu } from '../messages/menu/ContactMenu';
export { GroupMenu } from '../messages/menu/GroupMenu';
export { RoleMenuModal } from '../messages/menu/RoleMenuModal';
export { MessagesTabBackgroundTasks } from '../messages/services/MessagesTabBackgroundTasks';
export { ChatListBackgroundTasks } from '../messages/services/ChatListBackgroundTasks';
export { GlobalOverlays } from '../start/GlobalOverlays';
export { MessageDatabaseInitializer } from '../start/MessageDatabaseInitializer';
export { NotFoundScreen } from '../start/NotFoundScreen';
export { WebViewScreen } from '../web-page/WebViewScreen';
