import { sensorTrack } from '@/core/analytics';
import { buildRoleShareUrl } from '@/role-editor';

type RouteParam = string | string[];

/** The address of the page that sent the user. Anybody can write a link, so it may come twice. */
export const readSourceUrlParam = (value?: RouteParam): string | undefined =>
  (Array.isArray(value) ? value[0] : value)?.trim() || undefined;

/** Whether a role's page was opened from outside the app. */
export const isOpenedFromWeb = (params: { from?: string; source_url?: RouteParam }): boolean =>
  !params.from || params.from === 'web' || !!readSourceUrlParam(params.source_url);

/** Where the user came from: the page that says so, else the role's own page on the web site. */
export function resolveOpenFromWebSourceUrl(
  sourceUrlParam: RouteParam | undefined,
  templateId: string,
): string | undefined {
  const sourceUrl = readSourceUrlParam(sourceUrlParam);
  if (sourceUrl || !templateId.trim()) return sourceUrl;
  try {
    return buildRoleShareUrl(templateId);
  } catch {
    // Such a role cannot be shared, so that it has no page there.
    return undefined;
  }
}

interface OpenFromWeb {
  /** Whether the link leads on into a chat, or shows the role's page. */
  surface: 'CHAT_DETAIL' | 'DEFAULT_CHARACTER_DETAIL';
  templateId?: string;
  /** The user's role in its chat, else the template. */
  pageId?: string;
  pageTitle?: string;
  sourceUrlParam?: RouteParam;
}

/** Reports a visit from the web, once all that it tells is known. Answers whether it has. */
export function tryTrackOpenFromWebDeepLink({
  surface,
  sourceUrlParam,
  ...page
}: OpenFromWeb): boolean {
  const [templateId, id, title] = [page.templateId, page.pageId, page.pageTitle].map((text) =>
    text?.trim(),
  );
  if (!templateId || !id || !title) return false;

  const isChat = surface === 'CHAT_DETAIL';
  const source = resolveOpenFromWebSourceUrl(sourceUrlParam, templateId);
  sensorTrack.setPathname(isChat ? '/chat' : `/${surface}`);
  sensorTrack.view('open_from_web', {
    content_info: { ...(source && { source }), id: templateId, type: 'TEMPLATE' },
    page_info: { id, title, type: isChat ? 'ROLE' : 'TEMPLATE' },
    event_info: { current_page_name: surface },
  });
  return true;
}
