import { useState } from 'react';
import { ConfirmDialog, ThemedInput } from '@/ui/kit';
import type { StoredValue } from './useStoredValues';

interface EditValueDialogProps {
  entry: StoredValue;
  onStore: (entry: StoredValue) => void;
  onClose: () => void;
}

export function EditValueDialog({ entry: { key, value }, onStore, onClose }: EditValueDialogProps) {
  const [text, setText] = useState(value);
  return (
    <ConfirmDialog
      show
      title="編輯儲存值"
      message={`鍵值：${key}`}
      cancelText="取消"
      confirmText="儲存"
      onClose={onClose}
      onConfirm={() => {
        onStore({ key, value: text });
        onClose();
      }}
    >
      <ThemedInput
        multiline
        autoFocus
        type="default"
        className="mt-3 h-[160px] w-full"
        style={{ textAlignVertical: 'top' }}
        aria-label={key}
        autoCapitalize="none"
        autoCorrect={false}
        value={text}
        onChangeText={setText}
      />
    </ConfirmDialog>
  );
}
