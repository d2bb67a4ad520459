import { router } from 'expo-router';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import type { BotRecord } from '@/roles';
import { useLeaveOnce } from '@/ui/kit';

interface CreatorPress {
  botId?: string;
  bot?: BotRecord;
  creatorName?: string;
  linked?: Contact;
  /** The creator's home that the page was opened from: one creator's, or whoever's it is. */
  cameFromHome: boolean;
  homeCreatorId?: string;
}

/** The way from a published role to its creator's home. Nothing while nobody is named. */
export function useCreatorPress({
  botId,
  bot,
  creatorName,
  linked,
  cameFromHome,
  homeCreatorId,
}: CreatorPress): (() => void) | undefined {
  const leaveOnce = useLeaveOnce();
  const creatorId = bot?.creatorUid?.trim() || bot?.creator?.trim();
  if (!creatorId) return undefined;

  const leave = () => {
    sensorTrack.updateCreateRoleSessionId();
    sensorTrack.click('content_click', {
      content_info: { id: creatorId, type: 'CREATOR' },
      ...(linked && { content_add_info: { id: linked.serverId || linked.id, type: 'ROLE' } }),
      page_info: { id: bot?.templateId || botId, title: bot?.nickname, type: 'TEMPLATE' },
      event_info: { current_page_name: 'DEFAULT_CHARACTER_DETAIL' },
    });
    const isTheirHome = cameFromHome && (!homeCreatorId || homeCreatorId === creatorId);
    // A page that was loaded anew in a browser has nothing beneath it.
    if (isTheirHome && router.canGoBack()) return router.back();
    const name = creatorName?.trim();
    router.push({
      pathname: '/more/creator-home',
      params: { creatorId, ...(name && { creatorName: name }) },
    });
  };
  return () => {
    if (bot?.nickname) leaveOnce(leave);
  };
}
