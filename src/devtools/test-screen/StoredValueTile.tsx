import { useState } from 'react';
import { alertQueue, type AlertButton } from '@/platform/alert';
import { copyWithToast } from '../parts/copyWithToast';
import { truncateText } from '../parts/truncateText';
import { ValueTile } from '../parts/ValueTile';
import { EditValueDialog } from './EditValueDialog';
import {
  isSecretEntry,
  isUserContentEntry,
  type EditableStorageEntries,
  type EditableStorageEntry,
} from './useEditableStorageEntries';

const MASKED_VALUE = '••••••••';

interface StoredValueTileProps {
  title: string;
  entry: EditableStorageEntry;
  stored: EditableStorageEntries;
}

/** Shows a stored value. A press opens a dialog with buttons to copy, edit or delete the value. */
export function StoredValueTile({ title, entry, stored }: StoredValueTileProps) {
  const [isEditing, setIsEditing] = useState(false);
  const isMasked = isSecretEntry(entry);
  const value = isMasked ? MASKED_VALUE : entry.value;

  const open = () => {
    const copy: AlertButton = { text: '複製', onPress: () => void copyWithToast(value) };
    const edit: AlertButton = { text: '編輯', onPress: () => setIsEditing(true) };
    const remove: AlertButton = {
      text: isUserContentEntry(entry) ? '刪除' : '移除',
      style: 'destructive',
      onPress: () => stored.remove(entry),
    };
    // Use the app's own dialog, because native Android dialogs have at most three buttons.
    alertQueue.add({
      title,
      message: truncateText(value) || '-',
      buttons: [
        { text: '取消', style: 'cancel' },
        ...(isMasked ? [] : [copy]),
        remove,
        ...(isMasked || isUserContentEntry(entry) ? [] : [edit]),
      ],
    });
  };

  return (
    <>
      <ValueTile label={entry.key} value={value} lines={4} onPress={open} />
      {isEditing ? (
        <EditValueDialog entry={entry} onStore={stored.store} onClose={() => setIsEditing(false)} />
      ) : null}
    </>
  );
}
