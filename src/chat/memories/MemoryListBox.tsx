import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, Keyboard, Pressable, View } from 'react-native';
import type { MemoryItem } from '@/model';
import { Fade, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { ChatsPicture } from '@/ui/pictures';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { getMemoryRenderKey } from './memoryNames';
import { MemoryField, MemoryText } from './MemoryRow';
import { NewMemoryField } from './NewMemoryField';
import type { MemoryEditor } from './useMemoryEditor';

const Line = () => <View className="h-px bg-text/10" />;

const Waiting = () => <ThemedActivityIndicator size="small" className="py-6" />;

/** Lines without words, where the memories will stand. */
function ArrivingMemories() {
  const { t } = useTranslation();
  return (
    <View role="status" aria-label={t('加载中...')}>
      {['w-4/5', 'w-full', 'w-3/5'].map((width) => (
        <View key={width} className="h-[54px] justify-center border-b border-text/10">
          <View className={`h-2.5 rounded-full bg-text/10 ${width}`} />
        </View>
      ))}
    </View>
  );
}

function NoMemories() {
  const { t } = useTranslation();
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      className="flex-1 items-center justify-center gap-4 p-6"
      onPress={Keyboard.dismiss}
    >
      <ChatsPicture />
      <ThemedText type="moment" className="text-center text-text/70">
        {t('还没有记忆内容，开始聊天后角色会自动记录...')}
      </ThemedText>
    </Pressable>
  );
}

function SaveHint() {
  const { t } = useTranslation();
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      className="border-t border-text/10 px-4 py-2.5"
      onPress={Keyboard.dismiss}
    >
      <ThemedText type="comment" className="text-center text-text/70">
        {t('修改后记得保存哦')}
      </ThemedText>
    </Pressable>
  );
}

/** The card with all memories, and in it the field for a new one. */
export function MemoryListBox({ editor }: { editor: MemoryEditor }) {
  const { surface } = useTheme().colors;
  const { list, isEditing, isSaving } = editor;
  const rows = useRef<FlatList<MemoryItem>>(null);
  const [openedAt] = useState(() => Date.now());

  const add = () => {
    editor.add();
    requestAnimationFrame(() => rows.current?.scrollToOffset({ offset: 0, animated: true }));
  };
  const renderRow = (item: MemoryItem) => {
    if (!isEditing) return <MemoryText content={item.content} />;
    return (
      <MemoryField
        rowKey={getMemoryRenderKey(item)}
        content={item.content}
        disabled={isSaving}
        isNew={(item.clientMemoryTs ?? 0) >= openedAt}
        onWrite={editor.write}
        onRemove={editor.remove}
      />
    );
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
          ref={rows}
          className="flex-1"
          contentContainerClassName="grow px-5 pb-5"
          data={list}
          keyExtractor={getMemoryRenderKey}
          renderItem={({ item }) => renderRow(item)}
          ItemSeparatorComponent={Line}
          ListEmptyComponent={editor.isLoading ? <ArrivingMemories /> : <NoMemories />}
          ListFooterComponent={editor.isLoadingMore ? <Waiting /> : null}
          onEndReached={editor.loadMore}
          onEndReachedThreshold={0.1}
          keyboardShouldPersistTaps="handled"
          onScrollBeginDrag={Keyboard.dismiss}
        />
        <Fade
          colors={[rgbToRgba(surface, 0), rgbToRgba(surface, 1)]}
          style={{ position: 'absolute', left: 0, right: 0, bottom: 0, height: 24 }}
        />
      </View>
      {isEditing ? <SaveHint /> : null}
    </View>
  );
}
