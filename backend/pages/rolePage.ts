import { findRole, ROLE_TEMPLATES_OWNER_USER_ID } from '../bots/bots';
import type { BackendContext } from '../context';
import { createPublicRoute, FileResponse } from '../http/route';
import type { Route } from '../http/route';

/** Returns the app's path for a shared link, which contains the role's id as URL-safe Base64. */
function getRoleScreenPath(context: BackendContext, origin: string, encodedId: string): string {
  const id = Buffer.from(encodedId, 'base64url').toString('hex');
  const isTemplate = findRole(context, id)?.owner_id === ROLE_TEMPLATES_OWNER_USER_ID;
  const [page, name] = isTemplate ? ['detail', 'templateId'] : ['creator-detail', 'botId'];
  const link = new URLSearchParams({ botId: encodedId });
  const params = new URLSearchParams({
    [name as string]: id,
    from: 'web',
    source_url: `${origin}/role/?${link}`,
  });
  return `/discover-role/${page}?${params}`;
}

/** The page behind a link to a shared role. Redirects to the app. */
export const rolePageRoute = (context: BackendContext): Route =>
  createPublicRoute('GET', '/role', ({ query, origin }) => {
    const path = getRoleScreenPath(context, origin, query.get('botId') ?? '').replaceAll(
      '&',
      '&amp;',
    );
    const html = `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Ombrin</title><meta http-equiv="refresh" content="0; url=${path}">
<a href="${path}">Ombrin</a></html>`;
    return new FileResponse(Buffer.from(html), { 'content-type': 'text/html; charset=utf-8' });
  });
