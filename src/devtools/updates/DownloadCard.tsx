/*
 * Shows a running download as sizes, a percentage and a bar. It has no state and renders whatever
 * progress it is given.
 */
import { View } from 'react-native';
import type { UpdateDownloadProgress } from '@/platform/updates';
import { SectionCard } from '../parts/SectionCard';
import { ValueTile } from '../parts/ValueTile';
import { formatBytes } from './formatBytes';
import { toPercent } from './updateStatus';

export function DownloadCard({ progress, bytes, totalBytes }: UpdateDownloadProgress) {
  // The text and the bar share this number, so they agree. A progress of 0.256 gives 26.
  const percent = toPercent(progress);
  const sizes = `${formatBytes(bytes)} / ${formatBytes(totalBytes)}`;
  return (
    <SectionCard title="下载状态">
      <ValueTile label="进度" value={`${sizes} · ${percent}%`} />
      <View className="h-2 overflow-hidden rounded-full bg-text/10">
        <View className="h-full bg-info" style={{ width: `${percent}%` }} />
      </View>
    </SectionCard>
  );
}
