import type { Contact } from '@/model';

/**
 * Returns the route of the role's page. If the role was created from a template, returns the public
 * page of the template.
 */
export const getRolePageRoute = ({ id, templateId }: Contact) =>
  templateId
    ? {
        pathname: '/discover-role/creator-detail',
        params: { botId: templateId, from: 'chat-setting' },
      }
    : { pathname: '/chat/role-detail', params: { id } };
