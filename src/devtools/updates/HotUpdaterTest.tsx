/*
 * Puts the update cards into one collapsible section. A single `useAppUpdatePanel` call supplies
 * the state and the actions, and the cards receive that same `panel`, so an action started in one
 * card shows its result in the others. The download, the found update and the notices appear only
 * while there is something to show.
 */
import { Text, View } from 'react-native';
import { HOT_UPDATER_BASE_URL } from '@/core/updates';
import { CollapsibleTestSection } from '../parts/CollapsibleTestSection';
import { Notice } from '../parts/Notice';
import { UpdateActionsCard } from './UpdateActionsCard';
import { UpdateChannelCard } from './UpdateChannelCard';
import { UpdateRolloutGroupCard } from './UpdateRolloutGroupCard';
import { DownloadCard } from './DownloadCard';
import { FoundUpdateCard } from './FoundUpdateCard';
import { RuntimeInfoCard } from './RuntimeInfoCard';
import { StatusBadge } from './StatusBadge';
import { getUpdateStatusBadge } from './updateStatus';
import { useAppUpdatePanel } from './useAppUpdatePanel';

/** The screen where developers look for app updates, install them, and switch channels. */
export function HotUpdaterTest() {
  // Call this hook once here and not in the cards: a second call would have its own state, and a
  // check in one card would not show in another.
  const panel = useAppUpdatePanel();
  // `unavailableReason` takes precedence over `status` in the badge. `found` does not depend on
  // `status`, so its card can stay visible during and after a download.
  const { status, found, download, unavailableReason, errorText } = panel;
  return (
    <CollapsibleTestSection
      title="Expo Updates 自定义更新"
      summary={HOT_UPDATER_BASE_URL || '-'}
      renderIndicator={(isOpen) => (
        <View className="shrink-0 items-end gap-1">
          <StatusBadge
            {...(unavailableReason?.badge ?? getUpdateStatusBadge(status, download.progress))}
          />
          <Text className="text-[12px] text-text/70">{isOpen ? '收起' : '展开'}</Text>
        </View>
      )}
    >
      {unavailableReason ? <Notice tone="warning" text={unavailableReason.text} /> : null}
      <RuntimeInfoCard panel={panel} />
      <UpdateRolloutGroupCard panel={panel} />
      {status === 'downloading' ? <DownloadCard {...download} /> : null}
      {found ? <FoundUpdateCard {...found} /> : null}
      <UpdateChannelCard panel={panel} />
      {errorText ? <Notice tone="danger" text={errorText} /> : null}
      <UpdateActionsCard panel={panel} />
    </CollapsibleTestSection>
  );
}
