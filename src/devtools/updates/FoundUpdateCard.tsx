/*
 * Lists the details of an update that was found, with no state or actions. An undefined `channel`
 * means that the search used the channel of the running app, so a text stands in for the name.
 */
import { View } from 'react-native';
import { SectionCard } from '../parts/SectionCard';
import { ValueTile } from '../parts/ValueTile';
import type { FoundUpdate } from './useAppUpdateState';

/**
 * `details` is optional: without it, its tiles get undefined, but the ID and the forced flag still
 * show.
 */
export const FoundUpdateCard = ({ update, channel }: FoundUpdate) => (
  <SectionCard title="更新包信息">
    <View className="flex-row flex-wrap gap-2">
      <ValueTile isCompact label="Target Channel" value={channel ?? '当前 channel'} />
      <ValueTile isCompact label="Status" value={update.details?.status} />
      <ValueTile isCompact label="强制更新" value={update.shouldForceUpdate ? '是' : '否'} />
      <ValueTile isCompact label="Changed Assets" value={update.details?.assetCount} />
      <ValueTile label="ID" value={update.id} />
      <ValueTile label="Message" value={update.details?.message} lines={2} />
      <ValueTile label="File URL" value={update.details?.fileUrl} />
      <ValueTile label="Manifest URL" value={update.details?.manifestUrl} />
    </View>
  </SectionCard>
);
