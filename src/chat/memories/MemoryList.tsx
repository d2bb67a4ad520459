import { useEffect, useRef } from 'react';
import { FlatList, Keyboard, View } from 'react-native';
import type { MemoryItem } from '@/model';
import { ErrorState, FormScrollView } from '@/ui/kit';
import { getMemoryRenderKey } from './memoryIds';
import { CenteredMemoryListSpinner, MemoryListSpinner, NoMemories } from './MemoryListStates';
import { EditableMemoryRow, MemoryText } from './MemoryRow';
import type { MemoryEditor } from './useMemoryEditor';

const Separator = () => <View className="h-px bg-text/10" />;

function EmptyMemoryList({ editor }: { editor: MemoryEditor }) {
  if (editor.isLoading) return <CenteredMemoryListSpinner />;
  return editor.hasFailed ? <ErrorState onRetry={editor.reload} /> : <NoMemories />;
}

interface MemoryListProps {
  editor: MemoryEditor;
  /** The distance between the list and the bottom edge of the screen, in points. */
  spaceBelow: number;
}

/** The list of a role's memories. While the user is editing, each memory is a text field. */
export function MemoryList({ editor, spaceBelow }: MemoryListProps) {
  const { isEditing, isSaving, lastAddedKey } = editor;
  const listRef = useRef<FlatList<MemoryItem>>(null);
  // New memories appear at the top of the list, so scroll there.
  useEffect(() => {
    if (lastAddedKey) listRef.current?.scrollToOffset({ offset: 0, animated: true });
  }, [lastAddedKey]);

  const renderMemory = ({ item }: { item: MemoryItem }) => {
    const key = getMemoryRenderKey(item);
    return isEditing ? (
      <EditableMemoryRow
        rowKey={key}
        content={item.content}
        disabled={isSaving}
        isNew={key === lastAddedKey}
        onWrite={editor.write}
        onRemove={editor.remove}
      />
    ) : (
      <MemoryText content={item.content} />
    );
  };

  return (
    <FlatList
      ref={listRef}
      renderScrollComponent={(scroll) => <FormScrollView {...scroll} freeSpaceBelow={spaceBelow} />}
      contentContainerClassName="grow px-5 pb-5"
      data={editor.list}
      keyExtractor={getMemoryRenderKey}
      renderItem={renderMemory}
      ItemSeparatorComponent={Separator}
      ListEmptyComponent={<EmptyMemoryList editor={editor} />}
      ListFooterComponent={editor.isLoadingMore ? <MemoryListSpinner /> : null}
      onEndReached={editor.loadMore}
      onEndReachedThreshold={0.1}
      keyboardShouldPersistTaps="handled"
      onScrollBeginDrag={Keyboard.dismiss}
    />
  );
}
