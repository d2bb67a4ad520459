import type { Contact } from '@/model';

/**
 * Returns the route of the role's page. For a role that was made from a template, this is the
 * template's public page.
 */
export const getRolePageRoute = ({ id, templateId }: Contact) =>
  templateId
    ? {
        pathname: '/discover-role/creator-detail',
        params: { botId: templateId, from: 'chat-setting' },
      }
    : { pathname: '/chat/role-detail', params: { id } };
