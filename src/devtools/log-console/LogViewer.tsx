import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useSyncExternalStore } from 'react';
import { Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { logger, loggerStore, type LogEntry } from '@/core/diagnostics';
import { Button, OverlayModal } from '@/ui/kit';
import { LogItem } from './LogItem';

const TITLE = 'Logger Console';

/**
 * Scrolls to the end when a new entry is logged, but not when the list grows because the user
 * unfolds an entry.
 */
function useScrollToNewEntries(newestId?: string) {
  const list = useRef<FlashListRef<LogEntry>>(null);
  const lastId = useRef(newestId);
  useEffect(() => {
    const hasNewEntry = newestId && newestId !== lastId.current;
    if (hasNewEntry) void list.current?.scrollToEnd({ animated: true });
    lastId.current = newestId;
  }, [newestId]);
  return list;
}

/** The log console, with the oldest entry at the top. */
export function LogViewer({ onClose }: { onClose: () => void }) {
  const { top, bottom } = useSafeAreaInsets();
  const entries = useSyncExternalStore(loggerStore.subscribe, loggerStore.getSnapshot);
  const list = useScrollToNewEntries(entries.at(-1)?.id);
  return (
    <OverlayModal animationType="slide" aria-label={TITLE} onRequestClose={onClose}>
      <View className="flex-1 bg-background" style={{ paddingTop: top }}>
        <View className="min-h-[52px] flex-row items-center gap-2 border-b border-text/10 px-4">
          <Text role="heading" className="flex-1 text-[17px] font-semibold text-text">
            {TITLE}
          </Text>
          <Button text="Clear" className="min-h-11 px-2" onPress={() => logger.clear()} />
          <Button text="Close" className="min-h-11 px-2" onPress={onClose} />
        </View>
        <FlashList
          ref={list}
          data={entries}
          keyExtractor={({ id }) => id}
          // The list reuses rows for other entries. The key resets the row's state, so that each
          // entry is initially collapsed.
          renderItem={({ item: { id, ...entry } }) => <LogItem key={id} {...entry} />}
          initialScrollIndex={Math.max(0, entries.length - 1)}
          contentContainerStyle={{ paddingBottom: bottom }}
        />
      </View>
    </OverlayModal>
  );
}
