import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable } from 'react-native';
import Animated, { Easing, FadeInUp } from 'react-native-reanimated';
import { showAlert } from '@/platform/alert';
import { MEMORY_MAX_LENGTH } from '@/roles/memories';
import { TrashIcon } from '@/ui/icons';
import { Button, LimitedTextInput, ThemedText, useMenuGestures } from '@/ui/kit';
import { copyMessage } from '../message/actions/copyMessage';

const SLIDE_IN_ANIMATION = FadeInUp.duration(200).easing(Easing.out(Easing.ease));

const TEXT_CLASSES = 'text-[15px] leading-[22px] text-text';

/** A memory that the user is not editing. A long press or a right click copies its text. */
export const MemoryText = memo(function MemoryText({ content }: { content: string }) {
  const copyGestures = useMenuGestures(() => copyMessage(content));
  return (
    <Pressable className="py-4 active:opacity-70" {...copyGestures}>
      <ThemedText className={TEXT_CLASSES} type="moment">
        {content}
      </ThemedText>
    </Pressable>
  );
});

interface EditableMemoryRowProps {
  rowKey: string;
  content: string;
  disabled: boolean;
  /** Whether the user has just added the memory. The row then slides in when it mounts. */
  isNew: boolean;
  onWrite: (key: string, text: string) => void;
  onRemove: (key: string) => void;
}

export const EditableMemoryRow = memo(function MemoryField({
  rowKey,
  content,
  disabled,
  isNew,
  onWrite,
  onRemove,
}: EditableMemoryRowProps) {
  const { t } = useTranslation();
  const askToRemove = () =>
    showAlert(t('删除记忆'), t('确定删除这条记忆吗？'), [
      { text: t('取消'), style: 'cancel' },
      { text: t('删除'), style: 'destructive', onPress: () => onRemove(rowKey) },
    ]);
  return (
    <Animated.View
      entering={isNew ? SLIDE_IN_ANIMATION : undefined}
      className="flex-row items-center gap-1 py-1"
    >
      <LimitedTextInput
        multiline
        value={content}
        maxLength={MEMORY_MAX_LENGTH}
        onChangeText={(text) => onWrite(rowKey, text)}
        scrollEnabled={false}
        editable={!disabled}
        accessibilityLabel={t('编辑')}
        className={`min-h-11 flex-1 py-[11px] web:[field-sizing:content] ${TEXT_CLASSES}`}
        style={{ textAlignVertical: 'center' }}
      />
      <Button
        accessibilityLabel={t('删除记忆')}
        disabled={disabled}
        className="-mr-3 h-11 w-11"
        onPress={askToRemove}
      >
        <TrashIcon size={20} />
      </Button>
    </Animated.View>
  );
});
