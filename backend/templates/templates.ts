import type { BackendContext } from '../context';
import { formatRoleForApp, ROLE_TEMPLATES_OWNER_USER_ID } from '../bots/bots';
import type { RoleRow } from '../bots/bots';

/** Tags by which the app filters the list of templates. */
export const roleTemplateTags = { everyday: '日常', story: '奇遇' };

interface RoleTemplateQuery {
  language: string;
  /** Page number, starting at 1. */
  page: number;
  pageSize: number;
}

/**
 * Selects all templates. Templates are stored as roles of a built-in user, so that users can share
 * and open them like other roles.
 */
const SELECT_TEMPLATES_SQL = `SELECT * FROM bots WHERE owner_id = '${ROLE_TEMPLATES_OWNER_USER_ID}' AND deleted = 0`;

export function listRoleTemplates(
  { db }: BackendContext,
  origin: string,
  query: RoleTemplateQuery,
) {
  const { language, page, pageSize } = query;
  const start = (page - 1) * pageSize;
  const rows = db
    .prepare(
      `${SELECT_TEMPLATES_SQL} AND record ->> 'languageCode' = ? ORDER BY rowid LIMIT ? OFFSET ?`,
    )
    .all(language, pageSize + 1, start) as RoleRow[];
  return {
    data: rows
      .slice(0, pageSize)
      .map((row, index) => toRoleTemplate(origin, row, start + index + 1)),
    pagination: { page, pageSize, hasMore: rows.length > pageSize },
  };
}

export function findRoleTemplate({ db }: BackendContext, origin: string, id: string) {
  const row = db.prepare(`${SELECT_TEMPLATES_SQL} AND id = ?`).get(id) as RoleRow | undefined;
  return row ? toRoleTemplate(origin, row) : null;
}

/** Converts a role to a template, in which most fields have other names. */
function toRoleTemplate(origin: string, row: RoleRow, order?: number) {
  const role = formatRoleForApp(origin, row, '');
  const { everyday, story } = roleTemplateTags;
  return {
    templateId: role.id,
    name: role.nickname,
    avatar: role.avatar,
    backgrounds: role.backgroundImages,
    gender: role.gender,
    intro: role.description,
    details: [role.description, role.initialMeeting].filter(Boolean).join('\n\n'),
    aiPersona: role.persona,
    speakingStyle: role.speakingStyle,
    commonExpressions: role.commonExpressions,
    greeting: role.greeting,
    age: role.age,
    height: role.height,
    birthday: role.birthday,
    appearance: role.appearance,
    identity: role.identity,
    firstMeeting: role.initialMeeting,
    creatorName: role.creatorName,
    creatorWords: role.creatorMessage,
    tags: [role.identity ? story : everyday],
    status: 'ONLINE',
    order,
  };
}
