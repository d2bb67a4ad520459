import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { logger } from '@/core/diagnostics';
import {
  buildDistributionChannel,
  distributionChannel,
  distributionOverride,
  setDistributionOverride,
  type DistributionChannel,
} from '@/core/remote-config';
import { toast } from '@/platform/toast';
import { ActionButton } from '../parts/ActionButton';
import { restartApp } from '../parts/restartApp';
import { SectionCard } from '../parts/SectionCard';
import { useIsPromptEvaluationRunning } from '../prompt-evaluation/evaluationRun';

/** Restores the distribution channel that was set when the app started. */
function undoFailedChannelSwitch(): void {
  try {
    setDistributionOverride(distributionOverride);
  } catch {
    // Ignore this error, because `switchChannel` shows an error anyway.
  }
}

/** Overrides the distribution channel, which determines the available features of the app. */
export function DistributionChannelCard() {
  const { t } = useTranslation();
  const isEvaluating = useIsPromptEvaluationRunning();
  const [isSwitching, setIsSwitching] = useState(false);
  const switchChannel = async (channel?: DistributionChannel) => {
    setIsSwitching(true);
    try {
      setDistributionOverride(channel);
      await restartApp('Another distribution channel was chosen');
    } catch (error) {
      logger.error('[Devtools] Failed to switch the distribution channel:', error);
      undoFailedChannelSwitch();
      toast.error(t('渠道切换失败，请重试'));
    } finally {
      setIsSwitching(false);
    }
  };
  const choices: [label: string, channel?: DistributionChannel][] = [
    ['overseas', 'overseas'],
    ['mainland', 'mainland'],
    [t('跟随构建配置')],
  ];
  return (
    <SectionCard
      title={t('发行渠道：{{channel}}（构建：{{build}}）', {
        channel: distributionChannel,
        build: buildDistributionChannel,
      })}
      note={t('切换后重新加载 App，仅覆盖功能配置，不改变 API 或热更新通道。')}
    >
      <View className="flex-row flex-wrap gap-2">
        {choices.map(([label, channel]) => (
          <ActionButton
            key={label}
            label={label}
            variant={channel === distributionOverride ? 'primary' : 'neutral'}
            disabled={isEvaluating || isSwitching || channel === distributionOverride}
            onPress={() => void switchChannel(channel)}
          />
        ))}
      </View>
    </SectionCard>
  );
}
