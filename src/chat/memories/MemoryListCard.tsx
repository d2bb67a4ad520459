import { useState } from 'react';
import { View } from 'react-native';
import { OverlayGradient } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { MemoryList } from './MemoryList';
import { SaveMemoriesReminder } from './MemoryListStates';
import { NewMemoryField } from './NewMemoryField';
import type { MemoryEditor } from './useMemoryEditor';

interface MemoryListCardProps {
  editor: MemoryEditor;
  /** The distance between the card and the bottom edge of the screen, in points. */
  spaceBelow: number;
}

/**
 * A card with the list of memories. While the user is editing, the card also contains the text
 * field for a new memory, and a reminder to save.
 */
export function MemoryListCard({ editor, spaceBelow }: MemoryListCardProps) {
  const { surface } = useTheme().colors;
  const { isEditing } = editor;
  /** The height of the reminder to save changes. 0 until the user starts to edit. */
  const [reminderHeight, setReminderHeight] = useState(0);
  return (
    <View className="flex-1 overflow-hidden rounded-3xl bg-surface">
      {isEditing ? (
        <NewMemoryField
          disabled={editor.isSaving}
          draft={editor.draft}
          onWrite={editor.writeDraft}
          onAdd={editor.add}
        />
      ) : null}
      <View className="flex-1">
        <MemoryList editor={editor} spaceBelow={spaceBelow + reminderHeight} />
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
