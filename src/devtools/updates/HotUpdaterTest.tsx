import { useState } from 'react';
import { Text, View } from 'react-native';
import { HOT_UPDATER_BASE_URL } from '@/core/updates';
import { updateTools } from '@/platform/updates';
import { Button, ThemedText } from '@/ui/kit';
import { ActionsCard } from './ActionsCard';
import { ChannelCard } from './ChannelCard';
import { CohortCard } from './CohortCard';
import { DownloadCard } from './DownloadCard';
import { FoundUpdateCard } from './FoundUpdateCard';
import { RuntimeInfoCard } from './RuntimeInfoCard';
import { StatusBadge } from './StatusBadge';
import { getStatusBadgeTone, getStatusLabel, toPercent } from './updateStatus';
import { useUpdatePanel } from './useUpdatePanel';
import { whyUpdatesAreOff } from './whyUpdatesAreOff';

/** Shows what the update client knows, and lets developers check, install and switch by hand. */
export function HotUpdaterTest() {
  const [isExpanded, setIsExpanded] = useState(false);
  const panel = useUpdatePanel();
  const { status, found, info, errorText } = panel;
  const download = updateTools.useDownload();
  const off = whyUpdatesAreOff();
  const isEnabled = !off;
  const isBusy = status === 'checking' || status === 'downloading' || status === 'reloading';
  const canCheck = isEnabled && !isBusy;
  const canDownload = isEnabled && !!found && (status === 'updateAvailable' || status === 'error');
  const canRestart = isEnabled && (status === 'ready' || download.isDownloaded);

  return (
    <View className="gap-3 rounded-[20px] bg-surface p-4">
      <Button
        aria-expanded={isExpanded}
        className="min-h-11 justify-between gap-3"
        onPress={() => setIsExpanded(!isExpanded)}
      >
        <View className="shrink">
          <ThemedText className="font-semibold">Expo Updates 自定义更新</ThemedText>
          <Text numberOfLines={1} className="text-[12px] leading-4 text-text/70">
            {HOT_UPDATER_BASE_URL || '-'}
          </Text>
        </View>
        <View className="shrink-0 items-end gap-1">
          <StatusBadge
            label={off?.badge ?? getStatusLabel(status, toPercent(download.progress))}
            tone={off ? 'warning' : getStatusBadgeTone(status)}
          />
          <Text className="text-[12px] text-text/70">{isExpanded ? '收起' : '展开'}</Text>
        </View>
      </Button>
      {isExpanded ? (
        <>
          {off ? (
            <Text className="rounded-xl bg-gold/30 p-3 text-[14px] leading-5 text-text">
              {off.text}
            </Text>
          ) : null}
          <RuntimeInfoCard info={info} isUpdateWaiting={canRestart} />
          <CohortCard current={info?.cohort} isEnabled={isEnabled} onApply={panel.applyCohort} />
          {status === 'downloading' ? <DownloadCard {...download} /> : null}
          {found ? <FoundUpdateCard found={found} /> : null}
          <ChannelCard panel={panel} isEnabled={isEnabled} canCheck={canCheck} />
          {errorText ? (
            <Text
              selectable
              className="rounded-xl bg-danger/20 p-3 text-[14px] leading-5 text-text"
            >
              {errorText}
            </Text>
          ) : null}
          <ActionsCard
            panel={panel}
            isEnabled={isEnabled}
            canCheck={canCheck}
            canDownload={canDownload}
            canRestart={canRestart}
          />
        </>
      ) : null}
    </View>
  );
}
