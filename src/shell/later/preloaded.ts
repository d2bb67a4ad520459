/*
 * The screens and menus that the user can open directly from the first page, and services that
 * start after that page. The app loads this file in the background, so that the screens open
 * without delay.
 */
import { registerPreloadAndSignOutHandlers } from '../messages/services/registerPreloadAndSignOutHandlers';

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

// Register the handlers before the user can open any screen. Otherwise, a sign-out could leave some
// of the user's data on the device.
registerPreloadAndSignOutHandlers();
