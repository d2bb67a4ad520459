import { useState, type ReactElement } from 'react';
import { SectionList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SectionHeader } from '../parts/SectionHeader';
import { ValueTile } from '../parts/ValueTile';
import { StoredValueTile } from './StoredValueTile';
import { isUserContentEntry, type EditableStorageEntries } from './useEditableStorageEntries';

interface StoredValueListProps {
  stored: EditableStorageEntries;
  /** The content above the list, which scrolls with the list. */
  header: ReactElement;
}

/**
 * Lists all stored values in two collapsible sections. Renders only the visible rows, because there
 * can be thousands of values.
 */
export function StoredValueList({ stored, header }: StoredValueListProps) {
  const { bottom } = useSafeAreaInsets();
  const [openTitles, setOpenTitles] = useState<readonly string[]>([]);
  const toggle = (title: string) =>
    setOpenTitles((titles) =>
      titles.includes(title) ? titles.filter((other) => other !== title) : [...titles, title],
    );

  const history = stored.values.filter(isUserContentEntry);
  const settings = stored.values.filter((entry) => !isUserContentEntry(entry));
  const sections = [
    { title: '儲存資料', entries: settings },
    { title: '聊天記錄和朋友圈', entries: history },
  ].map(({ title, entries }) => {
    const isOpen = openTitles.includes(title);
    return { title, isOpen, count: entries.length, data: isOpen ? entries : [] };
  });

  return (
    <SectionList
      sections={sections}
      keyExtractor={({ key }) => key}
      ListHeaderComponent={header}
      contentContainerStyle={{ padding: 16, paddingBottom: bottom + 16 }}
      keyboardShouldPersistTaps="handled"
      stickySectionHeadersEnabled={false}
      renderSectionHeader={({ section: { title, isOpen, count } }) => (
        <View className="mt-3 gap-3 rounded-[20px] bg-surface p-4">
          <SectionHeader
            title={title}
            summary={String(count)}
            isOpen={isOpen}
            onPress={() => toggle(title)}
          />
          {isOpen && count === 0 ? <ValueTile label="狀態" /> : null}
        </View>
      )}
      renderItem={({ item, section: { title } }) => (
        <View className="mt-2 rounded-xl bg-surface">
          <StoredValueTile title={title} entry={item} stored={stored} />
        </View>
      )}
    />
  );
}
