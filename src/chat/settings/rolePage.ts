import type { Contact } from '@/model';

/** The page of a role: its creator's, or the user's own. */
export const getRolePage = ({ id, templateId }: Contact) =>
  templateId
    ? {
        pathname: '/discover-role/creator-detail',
        params: { botId: templateId, from: 'chat-setting' },
      }
    : { pathname: '/chat/role-detail', params: { id } };
