import { useRef, useState } from 'react';
import { FlatList, Keyboard, View } from 'react-native';
import type { MemoryItem } from '@/model';
import { ErrorState, FormScrollView, OverlayGradient } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { getMemoryRenderKey } from './memoryIds';
import {
  CenteredMemoryListSpinner,
  MemoryListSpinner,
  NoMemories,
  SaveMemoriesReminder,
} from './MemoryListStates';
import { EditableMemoryRow, MemoryText } from './MemoryRow';
import { NewMemoryField } from './NewMemoryField';
import type { MemoryEditor } from './useMemoryEditor';

const Separator = () => <View className="h-px bg-text/10" />;

function EmptyMemoryList({
  isLoading,
  hasFailed,
  retry,
}: Pick<MemoryEditor, 'isLoading' | 'hasFailed' | 'retry'>) {
  if (isLoading) return <CenteredMemoryListSpinner />;
  return hasFailed ? <ErrorState onRetry={retry} /> : <NoMemories />;
}

interface MemoryListCardProps {
  editor: MemoryEditor;
  /** The distance between the card and the bottom edge of the screen, in points. */
  spaceBelow: number;
}

/**
 * A card with the list of memories. While the user is editing, the card also contains the text
 * field for a new memory.
 */
export function MemoryListCard({ editor, spaceBelow }: MemoryListCardProps) {
  const { surface } = useTheme().colors;
  const { list, isEditing, isSaving } = editor;
  const listRef = useRef<FlatList<MemoryItem>>(null);
  const [reminderHeight, setReminderHeight] = useState(0);
  /** True during the render in which a new memory appears at the top of the list. */
  const [isAdding, setIsAdding] = useState(false);

  const renderMemory = (item: MemoryItem, index: number) =>
    isEditing ? (
      <EditableMemoryRow
        rowKey={getMemoryRenderKey(item)}
        content={item.content}
        disabled={isSaving}
        isNew={isAdding && index === 0}
        onWrite={editor.write}
        onRemove={editor.remove}
      />
    ) : (
      <MemoryText content={item.content} />
    );

  const add = () => {
    editor.add();
    setIsAdding(true);
    requestAnimationFrame(() => {
      setIsAdding(false);
      listRef.current?.scrollToOffset({ offset: 0, animated: true });
    });
  };

  return (
    <View className="flex-1 overflow-hidden rounded-3xl bg-surface">
      {isEditing ? (
        <NewMemoryField
          disabled={isSaving}
          draft={editor.draft}
          onWrite={editor.writeDraft}
          onAdd={add}
        />
      ) : null}
      <View className="flex-1">
        <FlatList
          ref={listRef}
          renderScrollComponent={(scroll) => (
            <FormScrollView
              {...scroll}
              freeSpaceBelow={isEditing ? spaceBelow + reminderHeight : spaceBelow}
            />
          )}
          contentContainerClassName="grow px-5 pb-5"
          data={list}
          keyExtractor={getMemoryRenderKey}
          renderItem={({ item, index }) => renderMemory(item, index)}
          ItemSeparatorComponent={Separator}
          ListEmptyComponent={
            <EmptyMemoryList
              isLoading={editor.isLoading}
              hasFailed={editor.hasFailed}
              retry={editor.retry}
            />
          }
          ListFooterComponent={editor.isLoadingMore ? <MemoryListSpinner /> : null}
          onEndReached={editor.loadMore}
          onEndReachedThreshold={0.1}
          keyboardShouldPersistTaps="handled"
          onScrollBeginDrag={Keyboard.dismiss}
        />
        <OverlayGradient
          colors={[rgbToRgba(surface, 0), rgbToRgba(surface, 1)]}
          style={{ position: 'absolute', left: 0, right: 0, bottom: 0, height: 24 }}
        />
      </View>
      {isEditing ? (
        <SaveMemoriesReminder
          onLayout={({ nativeEvent }) => setReminderHeight(nativeEvent.layout.height)}
        />
      ) : null}
    </View>
  );
}
