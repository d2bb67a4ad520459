import { sensorTrack } from '@/core/analytics';
import { copyText } from '@/platform/clipboard';
import { shareText } from '@/platform/share';
import { toast } from '@/platform/toast';
import { buildRoleShareUrl } from './roleShareUrl';
import { isShareTargetPicked, mapShareChannel } from './shareChannel';

/** What analytics hears of a shared role. */
export interface RoleShareTrackInfo {
  /** The template or bot that is shared. */
  templateId: string;
  characterName: string;
  /** The same role in the user's own list. */
  roleId?: string;
}

const UNAVAILABLE = { id: 'role-share-unavailable' };

const shareProps = (
  { templateId, characterName, roleId }: RoleShareTrackInfo,
  content?: string,
) => ({
  ...(roleId && { content_add_info: { id: roleId, type: 'ROLE' } }),
  content_info: { id: templateId, type: 'TEMPLATE', ...(content && { content }) },
  page_info: { id: templateId, title: characterName, type: 'TEMPLATE' },
});

function toUrl(botId?: string): string | undefined {
  try {
    return botId ? buildRoleShareUrl(botId) : undefined;
  } catch {
    return undefined;
  }
}

/** Copies a role's link and offers to send it. Tells the user itself of whatever fails. */
export async function shareRole(
  botId: string | undefined,
  t: (key: string) => string,
  trackInfo?: RoleShareTrackInfo,
): Promise<void> {
  if (botId && trackInfo) sensorTrack.click('corner_share_click', shareProps(trackInfo));
  const url = toUrl(botId);
  if (!url) {
    toast.error(t('该角色无法分享'), UNAVAILABLE);
    return;
  }

  const text = `${t('我在 Ombrin 上跟 AI 朋友聊得超开心，你也快来试试看吧～')}\n${url}`;
  // Both begin inside the press: a browser opens its sheet for nothing less.
  const copying = copyText(text).then(
    () => toast.success(t('分享链接已复制，可直接粘贴'), { id: 'role-share-copied' }),
    () => undefined,
  );
  const sharing = shareText(text).catch(() => undefined);
  await copying;
  const result = await sharing;
  if (!result) {
    toast.error(t('分享功能不可用'), UNAVAILABLE);
    return;
  }
  const channel = isShareTargetPicked(result) ? mapShareChannel(result.target) : undefined;
  if (trackInfo && channel) {
    sensorTrack.click('role_share_click', shareProps(trackInfo, channel));
  }
}
