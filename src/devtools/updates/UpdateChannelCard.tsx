/*
 * Keeps the name of a target channel and passes it to the panel, which either only searches there
 * or also installs the update and restarts the app. The card does not judge the name itself. It
 * shows the current channel from `panel.info`, which is separate from the typed one.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { HOT_UPDATER_PRODUCTION_CHANNEL } from '@/core/updates';
import { ThemedText } from '@/ui/kit';
import { ActionButton } from '../parts/ActionButton';
import { InputWithoutAutocorrect } from '../parts/InputWithoutAutocorrect';
import { SectionCard } from '../parts/SectionCard';
import { ValueTile } from '../parts/ValueTile';
import type { AppUpdatePanelState } from './useAppUpdatePanel';

/** Looks for updates in another channel, and can switch the app to that channel. */
export function UpdateChannelCard({ panel }: { panel: AppUpdatePanelState }) {
  // Starts with the production channel, and holds trimmed text because `onChangeText` trims each
  // change: 'beta ' is stored as 'beta'. An empty field does not disable the buttons; the panel
  // then gets '' and `switchTo` reports the missing name.
  const [channel, setChannel] = useState(HOT_UPDATER_PRODUCTION_CHANNEL);
  return (
    <SectionCard
      title="Update 环境切换"
      note="下载成功并重启后生效；已切 runtime channel 时需先重置。"
    >
      <ValueTile label="当前环境" value={panel.info?.channel ?? 'unknown'} />
      <ThemedText type="comment">目标环境</ThemedText>
      <InputWithoutAutocorrect
        aria-label="目标环境"
        placeholder={HOT_UPDATER_PRODUCTION_CHANNEL}
        editable={panel.isEnabled}
        value={channel}
        onChangeText={(text) => setChannel(text.trim())}
      />
      <View className="flex-row flex-wrap gap-2">
        <ActionButton
          label="检查 channel"
          disabled={!panel.canCheck}
          onPress={() => void panel.check(channel)}
        />
        <ActionButton
          label="检查并切换"
          variant="success"
          disabled={!panel.canCheck}
          onPress={() => void panel.switchTo(channel)}
        />
      </View>
    </SectionCard>
  );
}
