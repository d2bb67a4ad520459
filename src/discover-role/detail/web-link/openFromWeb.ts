import { sensorTrack } from '@/core/analytics';
import { buildRoleShareUrl } from '@/role-editor';

type RouteParam = string | string[];

/**
 * Returns the URL of the web page that contained the link to the app. `value` is the link's
 * parameter `source_url`. If the link contains this parameter several times, uses the first value.
 */
export const readSourceUrlParam = (value?: RouteParam): string | undefined =>
  (Array.isArray(value) ? value[0] : value)?.trim() || undefined;

/**
 * Whether a role's page was opened by a link from outside the app. Links inside the app always name
 * the previous screen in `from`, for example "discover-role".
 */
export const isOpenedFromWeb = (params: { from?: string; source_url?: RouteParam }): boolean =>
  !params.from || params.from === 'web' || !!readSourceUrlParam(params.source_url);

/**
 * Returns the URL of the web page that contained the link to the app. If this URL is unknown,
 * returns the address of the role's own page on the website.
 */
export function resolveOpenFromWebSourceUrl(
  sourceUrlParam: RouteParam | undefined,
  templateId: string,
): string | undefined {
  const sourceUrl = readSourceUrlParam(sourceUrlParam);
  if (sourceUrl || !templateId.trim()) return sourceUrl;
  try {
    return buildRoleShareUrl(templateId);
  } catch {
    // `buildRoleShareUrl` throws if the role cannot be shared. Such a role has no page on the
    // website.
    return undefined;
  }
}

interface WebVisitEvent {
  /** Whether the link opens a chat or the role's page. */
  surface: 'CHAT_DETAIL' | 'DEFAULT_CHARACTER_DETAIL';
  templateId?: string;
  /**
   * The id of the role whose chat was opened, or of the template (a ready-made role) whose page was
   * opened.
   */
  pageId?: string;
  pageTitle?: string;
  sourceUrlParam?: RouteParam;
}

/**
 * Reports to analytics that a link on the web has opened this page. Returns false if the page's id
 * or title is not known yet.
 */
export function tryTrackOpenFromWebDeepLink({
  surface,
  sourceUrlParam,
  ...page
}: WebVisitEvent): boolean {
  const [templateId, id, title] = [page.templateId, page.pageId, page.pageTitle].map((text) =>
    text?.trim(),
  );
  if (!templateId || !id || !title) return false;

  const isChat = surface === 'CHAT_DETAIL';
  const source = resolveOpenFromWebSourceUrl(sourceUrlParam, templateId);
  sensorTrack.setPathname(isChat ? '/chat' : `/${surface}`);
  sensorTrack.view('open_from_web', {
    content_info: { source, id: templateId, type: 'TEMPLATE' },
    page_info: { id, title, type: isChat ? 'ROLE' : 'TEMPLATE' },
    event_info: { current_page_name: surface },
  });
  return true;
}
