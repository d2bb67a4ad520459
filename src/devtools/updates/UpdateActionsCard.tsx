/*
 * Offers the general update actions as buttons and leaves all work and all enabling rules to
 * `panel`. Results appear elsewhere, through the state of the same panel.
 */
import { View } from 'react-native';
import { ActionButton } from '../parts/ActionButton';
import { SectionCard } from '../parts/SectionCard';
import type { AppUpdatePanelState } from './useAppUpdatePanel';

/**
 * `check` takes an optional channel, so it is called without arguments here, to search the channel
 * of the running app. `downloadFound` needs no argument either: it installs the update from the
 * last search.
 */
export const UpdateActionsCard = ({ panel }: { panel: AppUpdatePanelState }) => (
  <SectionCard title="更新操作">
    <View className="flex-row flex-wrap gap-2">
      <ActionButton
        label="检查更新"
        variant="primary"
        disabled={!panel.canCheck}
        onPress={() => void panel.check()}
      />
      <ActionButton
        label="下载更新"
        variant="success"
        disabled={!panel.canDownload}
        onPress={() => void panel.downloadFound()}
      />
      <ActionButton
        label="重启应用"
        variant="purple"
        disabled={!panel.canRestart}
        onPress={() => void panel.restart()}
      />
      <ActionButton label="刷新信息" disabled={!panel.isEnabled} onPress={panel.refreshInfo} />
      <ActionButton
        label="重置 channel"
        variant="warning"
        disabled={!panel.isEnabled}
        onPress={() => void panel.resetChannel()}
      />
    </View>
  </SectionCard>
);
