/*
 * Lets the user type a channel name, then either check that channel or switch to it. Both buttons
 * go through `goTo`, which asks `panel` whether something blocks the channel before it starts the
 * action. The typed text is the card's only state; the current channel comes from `panel.info`.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { HOT_UPDATER_PRODUCTION_CHANNEL } from '@/core/updates';
import { ThemedInput } from '@/ui/kit';
import { ActionButton } from '../parts/ActionButton';
import { SectionCard } from '../parts/SectionCard';
import { ValueTile } from '../parts/ValueTile';
import type { UpdatePanel } from './useUpdatePanel';

interface ChannelCardProps {
  panel: UpdatePanel;
  isEnabled: boolean;
  canCheck: boolean;
}

/** Looks for updates on another channel, and goes over to it. */
export function ChannelCard({ panel, isEnabled, canCheck }: ChannelCardProps) {
  const [target, setTarget] = useState(HOT_UPDATER_PRODUCTION_CHANNEL);
  // Wraps a panel action in a press handler. For ' beta ' it tests 'beta', and if `tellBlocker`
  // returns false, it puts 'beta' into the field and calls the action with it. If the channel is
  // blocked, the field keeps the text as typed.
  const goTo = (act: (channel: string) => Promise<void>) => () => {
    const channel = target.trim();
    if (panel.tellBlocker(channel)) return;
    setTarget(channel);
    void act(channel);
  };
  return (
    <SectionCard
      title="Update 环境切换"
      note="下载成功并重启后生效；已切 runtime channel 时需先重置。"
    >
      <ValueTile label="当前环境" value={panel.info?.channel ?? 'unknown'} />
      <ThemedInput
        type="default"
        aria-label="目标环境"
        placeholder={HOT_UPDATER_PRODUCTION_CHANNEL}
        editable={isEnabled}
        autoCapitalize="none"
        autoCorrect={false}
        value={target}
        onChangeText={setTarget}
      />
      <View className="flex-row flex-wrap gap-2">
        <ActionButton label="检查 channel" disabled={!canCheck} onPress={goTo(panel.check)} />
        <ActionButton
          label="检查并切换"
          variant="success"
          disabled={!canCheck}
          onPress={goTo(panel.switchTo)}
        />
      </View>
    </SectionCard>
  );
}
