import type { Contact } from '@/model';

/**
 * Returns the route of the role's page. Roles that come from a template have the page of their
 * creator.
 */
export const getRolePageRoute = ({ id, templateId }: Contact) =>
  templateId
    ? {
        pathname: '/discover-role/creator-detail',
        params: { botId: templateId, from: 'chat-setting' },
      }
    : { pathname: '/chat/role-detail', params: { id } };
