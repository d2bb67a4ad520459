import { router } from 'expo-router';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import type { BotRecord } from '@/roles';
import { useOpenScreenOnce } from '@/ui/kit';

interface OpenCreatorHomeOptions {
  botId?: string;
  bot?: BotRecord;
  creatorName?: string;
  chatRole?: Contact;
  /** Whether the user has come from a creator's page, to which the app can then go back. */
  cameFromHome: boolean;
  /**
   * The id of the creator whose page the user has come from. Defaults to the creator of this role.
   * Has no effect if `cameFromHome` is false.
   */
  homeCreatorId?: string;
}

/**
 * Returns a function that opens the page of the role's creator. Returns `undefined` if the creator
 * is unknown.
 */
export function useOpenCreatorHome({
  botId,
  bot,
  creatorName,
  chatRole,
  cameFromHome,
  homeCreatorId,
}: OpenCreatorHomeOptions): (() => void) | undefined {
  const leaveOnce = useOpenScreenOnce();
  const creatorId = bot?.creatorUid?.trim() || bot?.creator?.trim();
  if (!creatorId) return undefined;

  const leave = () => {
    sensorTrack.updateCreateRoleSessionId();
    sensorTrack.click('content_click', {
      content_info: { id: creatorId, type: 'CREATOR' },
      content_add_info: chatRole
        ? { id: chatRole.serverId || chatRole.id, type: 'ROLE' }
        : undefined,
      page_info: { id: bot?.templateId || botId, title: bot?.nickname, type: 'TEMPLATE' },
      event_info: { current_page_name: 'DEFAULT_CHARACTER_DETAIL' },
    });
    const isHomeBelow = cameFromHome && (!homeCreatorId || homeCreatorId === creatorId);
    // If the browser has reloaded this page, there is no previous screen to return to.
    if (isHomeBelow && router.canGoBack()) {
      router.back();
      return;
    }
    router.push({
      pathname: '/more/creator-home',
      params: { creatorId, creatorName: creatorName?.trim() || undefined },
    });
  };
  return () => {
    if (bot?.nickname) leaveOnce(leave);
  };
}
