import { useState } from 'react';
import { ConfirmDialog } from '@/ui/kit';
import { InputWithoutAutocorrect } from '../parts/InputWithoutAutocorrect';
import type { EditableStorageEntry } from './useEditableStorageEntries';

interface EditValueDialogProps {
  entry: EditableStorageEntry;
  onStore: (entry: EditableStorageEntry) => void;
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
      <InputWithoutAutocorrect
        multiline
        autoFocus
        className="mt-3 h-[160px] w-full"
        aria-label={key}
        value={text}
        onChangeText={setText}
      />
    </ConfirmDialog>
  );
}
