import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View, type TextInputProps } from 'react-native';
import { cn } from '@/core/app';
import { BottomSheetWrapper, ThemedInput } from '@/ui/kit';
import { SheetHeader } from './SheetHeader';
import { useSaveProfileText } from './useSaveProfileText';

export type CreatorProfileField = 'name' | 'bio';

interface FieldRules {
  title: string;
  /** Shown if moderation has refused the text. */
  refusalText: string;
  placeholder?: string;
  maxLength: number;
  canBeEmpty: boolean;
  isMultiline: boolean;
  inputProps: TextInputProps;
}

/** All texts are translation keys. */
const FIELD_RULES: Record<CreatorProfileField, FieldRules> = {
  name: {
    title: '创作者名称',
    refusalText: '换一个昵称吧',
    maxLength: 15,
    canBeEmpty: false,
    isMultiline: false,
    inputProps: { scrollEnabled: false, submitBehavior: 'submit', returnKeyType: 'done' },
  },
  bio: {
    title: '创作者简介',
    refusalText: '状态包含敏感词，请修改后重试',
    placeholder: '这里还空空的，来写点什么～',
    maxLength: 500,
    canBeEmpty: true,
    isMultiline: true,
    inputProps: {
      scrollEnabled: true,
      submitBehavior: 'newline',
      returnKeyType: 'default',
      style: { textAlignVertical: 'top' },
    },
  },
};

interface CreatorProfileEditSheetProps {
  show: boolean;
  field: CreatorProfileField;
  initialValue?: string;
  onClose: () => void;
  onSave: (text: string) => Promise<void>;
}

/** The sheet in which creators edit one field of their public profile. */
export function CreatorProfileEditSheet({ show, ...form }: CreatorProfileEditSheetProps) {
  const { t } = useTranslation();
  return (
    <BottomSheetWrapper
      show={show}
      aria-label={t(FIELD_RULES[form.field].title)}
      enableContentPanningGesture={false}
      onClose={form.onClose}
    >
      {/* Unmount the form with the sheet, so that it starts again with the saved text. */}
      {show ? <CreatorProfileForm key={form.field} {...form} /> : null}
    </BottomSheetWrapper>
  );
}

/**
 * Places the cursor at the end of the text when the text field gets the focus for the first time.
 */
function useCursorAtEnd(isEnabled: boolean, end: number) {
  const isPending = useRef(isEnabled);
  const [selection, setSelection] = useState<TextInputProps['selection']>();
  return {
    selection,
    handleFocus: () => {
      if (!isPending.current) return;
      isPending.current = false;
      requestAnimationFrame(() => setSelection({ start: end, end }));
    },
    // The cursor has now moved to the end. Stop setting `selection`, which would prevent the user
    // from moving the cursor.
    handleSelectionChange: () => setSelection(undefined),
  };
}

function CreatorProfileForm({
  field,
  initialValue = '',
  onClose,
  onSave,
}: Omit<CreatorProfileEditSheetProps, 'show'>) {
  const { t } = useTranslation();
  const rules = FIELD_RULES[field];
  const { placeholder, maxLength, isMultiline } = rules;
  const title = t(rules.title);
  // Keep the text from when the sheet opened, even if the profile changes in the meantime.
  const [initialText] = useState(() => initialValue.trim());
  const [entry, setEntry] = useState(initialText);
  const cursor = useCursorAtEnd(isMultiline && initialText !== '', initialText.length);
  const { refusalText } = rules;
  const { isSaving, save } = useSaveProfileText({ refusalText, onSave, onClose });

  const text = entry.trim();
  const canSave = text !== initialText && !isSaving && (rules.canBeEmpty || text !== '');
  const saveIfAllowed = () => {
    if (canSave) void save(text);
  };

  return (
    <>
      <SheetHeader
        title={title}
        canSave={canSave}
        isSaving={isSaving}
        onCancel={onClose}
        onSave={saveIfAllowed}
      />
      <View
        className={cn(
          'w-full rounded-2xl bg-surface-muted px-4',
          isMultiline ? 'h-[180px] py-3' : 'h-12 flex-row items-center gap-2',
        )}
      >
        <ThemedInput
          {...rules.inputProps}
          autoFocus
          // The sheet closes after saving, so text typed in the meantime would be lost.
          editable={!isSaving}
          accessibilityLabel={title}
          placeholder={placeholder && t(placeholder)}
          multiline={isMultiline}
          selection={cursor.selection}
          onFocus={cursor.handleFocus}
          onSelectionChange={cursor.handleSelectionChange}
          onSubmitEditing={isMultiline ? undefined : saveIfAllowed}
          value={entry}
          maxLength={maxLength}
          onChangeText={setEntry}
          className={cn('min-w-0 flex-1', isMultiline && 'leading-[22px]')}
        />
        <Text
          className={cn(
            'text-[12px] leading-4 text-text/70',
            isMultiline && 'self-end pt-1',
            entry === '' && 'opacity-60',
          )}
        >
          {`${entry.length}/${maxLength}`}
        </Text>
      </View>
    </>
  );
}
