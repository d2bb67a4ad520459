import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { SettingRow, ThemedInput, type FullscreenFieldId } from '@/ui/kit';

interface LongTextRowProps {
  title: string;
  note: string;
  placeholder: string;
  editId: FullscreenFieldId;
  value: string;
  onChange: (text: string) => void;
  /** An element next to the title. */
  action?: ReactNode;
}

/** A setting with a long text. A button opens the text in full screen. */
export const LongTextRow = ({
  title,
  note,
  placeholder,
  editId,
  value,
  onChange,
  action,
}: LongTextRowProps) => (
  <View className="pb-4">
    <SettingRow title={title} note={note} right={action} />
    <View className="mx-4 mt-1 rounded-2xl bg-surface-muted pl-3.5 pr-1 pt-3">
      <ThemedInput
        fullscreenEditId={editId}
        accessibilityLabel={title}
        placeholder={placeholder}
        value={value}
        onChangeText={onChange}
        // The heights are multiples of the line height, so that no line is cut off. The margin
        // leaves space for the button that opens the text in full screen.
        className={cn(
          'mb-9 min-h-[66px] p-0 pr-2.5 text-[15px] leading-[22px] web:[field-sizing:content]',
          value && 'max-h-[198px]',
        )}
      />
    </View>
  </View>
);
