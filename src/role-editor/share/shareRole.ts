import { sensorTrack } from '@/core/analytics';
import { copyText } from '@/platform/clipboard';
import { shareText, type ShareResult } from '@/platform/share';
import { toast } from '@/platform/toast';
import { buildRoleShareUrl } from './roleShareUrl';
import { isShareTargetPicked, mapShareChannel } from './shareChannel';

/** Describes a shared role in analytics events. */
export interface RoleShareTrackInfo {
  /**
   * The id of the shared role on the server. For a copy of another role, the id of the original.
   */
  templateId: string;
  characterName: string;
  /**
   * Set if the role is among the user's contacts. Contains the role's server id or, if the role is
   * not on the server yet, the contact id.
   */
  roleId?: string;
}

const SHARING_UNAVAILABLE_TOAST = { id: 'role-share-unavailable' };

function trackRoleShare(
  event: 'corner_share_click' | 'role_share_click',
  { templateId, characterName, roleId }: RoleShareTrackInfo,
  channel?: string,
): void {
  // Analytics expects this type for all shared roles, not only for templates.
  const template = { id: templateId, type: 'TEMPLATE' };
  const role = roleId ? { content_add_info: { id: roleId, type: 'ROLE' } } : {};
  sensorTrack.click(event, {
    ...role,
    content_info: channel ? { ...template, content: channel } : template,
    page_info: { ...template, title: characterName },
  });
}

function findShareUrl(botId?: string): string | undefined {
  try {
    return botId ? buildRoleShareUrl(botId) : undefined;
  } catch {
    // `buildRoleShareUrl` throws if the role's id is not hexadecimal, because links can only
    // contain hexadecimal ids. There is no link to such a role.
    return undefined;
  }
}

/**
 * Copies the text to the clipboard, and opens the system's share sheet. Resolves to undefined if
 * sharing fails.
 */
async function shareInvitationText(
  text: string,
  t: (key: string) => string,
): Promise<ShareResult | undefined> {
  // Start copying and sharing at the same time: browsers open their share sheet only in response to
  // a press, not after a wait.
  const copyPromise = copyText(text).then(
    () => toast.success(t('分享链接已复制，可直接粘贴'), { id: 'role-share-copied' }),
    () => undefined,
  );
  const sharePromise = shareText(text).catch(() => undefined);
  await copyPromise;
  return sharePromise;
}

/**
 * Copies a role's link and opens the system's share sheet. Never rejects: shows a toast if sharing
 * is not possible.
 */
export async function shareRole(
  /** The id of the shared role on the server. */
  botId: string | undefined,
  t: (key: string) => string,
  trackInfo?: RoleShareTrackInfo,
): Promise<void> {
  if (botId && trackInfo) trackRoleShare('corner_share_click', trackInfo);
  const url = findShareUrl(botId);
  if (!url) {
    toast.error(t('该角色无法分享'), SHARING_UNAVAILABLE_TOAST);
    return;
  }

  const invitation = t('我在 Ombrin 上跟 AI 朋友聊得超开心，你也快来试试看吧～');
  const result = await shareInvitationText(`${invitation}\n${url}`, t);
  if (!result) {
    toast.error(t('分享功能不可用'), SHARING_UNAVAILABLE_TOAST);
    return;
  }
  const channel = isShareTargetPicked(result) ? mapShareChannel(result.target) : undefined;
  if (trackInfo && channel) trackRoleShare('role_share_click', trackInfo, channel);
}
