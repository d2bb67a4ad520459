import { useState, type ReactElement } from 'react';
import { FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { alertQueue, type AlertButton } from '@/platform/alert';
import { copyWithToast } from '../parts/copyWithToast';
import { cutText } from '../parts/cutText';
import { ValueTile } from '../parts/ValueTile';
import { EditValueDialog } from './EditValueDialog';
import { SectionHead } from './SectionHead';
import { isHistory, isSecret, type StoredValue, type useStoredValues } from './useStoredValues';

const MASK = '••••••••';
const SETTINGS = '儲存資料';
const HISTORY = '聊天記錄和朋友圈';

type Row = { title: string; count: number } | { title: string; entry?: StoredValue };

interface StoredValueListProps {
  stored: ReturnType<typeof useStoredValues>;
  /** Stands above and scrolls along. */
  header: ReactElement;
}

/** Two sections of stored values. There may be thousands, so only those in sight are drawn. */
export function StoredValueList({ stored, header }: StoredValueListProps) {
  const { bottom } = useSafeAreaInsets();
  const [openTitles, setOpenTitles] = useState<readonly string[]>([]);
  const [edited, setEdited] = useState<StoredValue>();

  const rowsOf = (title: string, entries: StoredValue[]): Row[] => {
    const tiles = entries.length > 0 ? entries.map((entry) => ({ title, entry })) : [{ title }];
    return [{ title, count: entries.length }, ...(openTitles.includes(title) ? tiles : [])];
  };
  const toggle = (title: string) =>
    setOpenTitles((titles) =>
      titles.includes(title) ? titles.filter((other) => other !== title) : [...titles, title],
    );

  const open = (title: string, entry: StoredValue) => {
    const copy = { text: '複製', onPress: () => void copyWithToast(entry.value) };
    const edit = { text: '編輯', onPress: () => setEdited(entry) };
    const remove: AlertButton = {
      text: title === HISTORY ? '刪除' : '移除',
      style: 'destructive',
      onPress: () => stored.remove(entry),
    };
    const isMasked = isSecret(entry);
    // The dialog of some systems has room for three buttons only.
    alertQueue.add({
      title,
      message: isMasked ? MASK : cutText(entry.value) || '-',
      buttons: [
        { text: '取消', style: 'cancel' },
        ...(isMasked ? [] : [copy]),
        remove,
        ...(isMasked || title === HISTORY ? [] : [edit]),
      ],
    });
  };

  return (
    <>
      <FlatList
        data={[
          ...rowsOf(
            SETTINGS,
            stored.values.filter((entry) => !isHistory(entry)),
          ),
          ...rowsOf(HISTORY, stored.values.filter(isHistory)),
        ]}
        keyExtractor={(row) => row.title + ('entry' in row ? `:${row.entry?.key}` : '')}
        ListHeaderComponent={header}
        contentContainerStyle={{ padding: 16, paddingBottom: bottom + 16 }}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item }) => {
          const { title } = item;
          if ('count' in item) {
            return (
              <View className="mt-3 rounded-[20px] bg-surface p-4">
                <SectionHead
                  title={title}
                  summary={String(item.count)}
                  isOpen={openTitles.includes(title)}
                  onPress={() => toggle(title)}
                />
              </View>
            );
          }
          const { entry } = item;
          return (
            <View className="mt-2 rounded-xl bg-surface">
              {entry ? (
                <ValueTile
                  label={entry.key}
                  value={isSecret(entry) ? MASK : entry.value}
                  lines={4}
                  onPress={() => open(title, entry)}
                />
              ) : (
                <ValueTile label="狀態" />
              )}
            </View>
          );
        }}
      />
      {edited ? (
        <EditValueDialog
          entry={edited}
          onStore={stored.store}
          onClose={() => setEdited(undefined)}
        />
      ) : null}
    </>
  );
}
