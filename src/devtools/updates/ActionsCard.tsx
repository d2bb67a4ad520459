/*
 * Draws the row of update buttons and passes their presses on to `panel`, without any state of its
 * own. The parent works out the `can...` flags that unlock checking, downloading and restarting,
 * while the last two buttons depend on `isEnabled` alone.
 */
import { View } from 'react-native';
import { ActionButton } from '../parts/ActionButton';
import { SectionCard } from '../parts/SectionCard';
import type { UpdatePanel } from './useUpdatePanel';

interface ActionsCardProps {
  panel: UpdatePanel;
  isEnabled: boolean;
  canCheck: boolean;
  canDownload: boolean;
  canRestart: boolean;
}

/**
 * The arrow around `panel.check()` matters: `check` also accepts a channel, so a press argument
 * must not reach it. `void` drops the promises, so nothing here handles a rejection.
 */
export const ActionsCard = ({
  panel,
  isEnabled,
  canCheck,
  canDownload,
  canRestart,
}: ActionsCardProps) => (
  <SectionCard title="更新操作">
    <View className="flex-row flex-wrap gap-2">
      <ActionButton
        label="检查更新"
        variant="primary"
        disabled={!canCheck}
        onPress={() => void panel.check()}
      />
      <ActionButton
        label="下载更新"
        variant="success"
        disabled={!canDownload}
        onPress={() => void panel.download()}
      />
      <ActionButton
        label="重启应用"
        variant="purple"
        disabled={!canRestart}
        onPress={() => void panel.restart()}
      />
      <ActionButton label="刷新信息" disabled={!isEnabled} onPress={panel.refresh} />
      <ActionButton
        label="重置 channel"
        variant="warning"
        disabled={!isEnabled}
        onPress={panel.resetChannel}
      />
    </View>
  </SectionCard>
);
