export { SelectGroupMembersPage } from '@/chat/group/members/SelectGroupMembersPage';
export { GroupChatPage } from '@/chat/group/screen/GroupChatPage';
export { GroupInfoPage } from '@/chat/group/settings/GroupInfoPage';
export { GroupSettingPage } from '@/chat/group/settings/GroupSettingPage';
