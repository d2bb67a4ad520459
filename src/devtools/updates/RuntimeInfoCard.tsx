/*
 * Shows what the running app reports about itself: versions, bundles, cohort and crashes. It only
 * reads the panel and changes nothing.
 */
import { View } from 'react-native';
import { SectionCard } from '../parts/SectionCard';
import { ValueTile } from '../parts/ValueTile';
import type { AppUpdatePanelState } from './useAppUpdatePanel';

/**
 * `info` can be undefined, and then the tiles fall back to 'unknown' or 0, so a crash count of 0
 * can also mean that no information is there. The downloaded tile uses `canRestart` instead of
 * `info`.
 */
export const RuntimeInfoCard = ({
  panel: { info, canRestart },
}: {
  panel: AppUpdatePanelState;
}) => (
  <SectionCard title="运行信息">
    <View className="flex-row flex-wrap gap-2">
      <ValueTile isCompact label="App Version" value={info?.appVersion ?? 'unknown'} />
      <ValueTile isCompact label="Crash History" value={info?.crashCount ?? 0} />
      <ValueTile isCompact label="已下载待应用" value={canRestart ? '是' : '否'} />
      <ValueTile isCompact label="Cohort" value={info?.cohort ?? 'unknown'} />
      <ValueTile label="Fingerprint" value={info?.fingerprint ?? 'unknown'} />
      <ValueTile label="Min Bundle ID" value={info?.builtInBundleId ?? 'unknown'} />
      <ValueTile label="Bundle ID" value={info?.bundleId ?? 'unknown'} />
    </View>
  </SectionCard>
);
