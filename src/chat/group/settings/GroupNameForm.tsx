import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn, truncate } from '@/core/app';
import { Button } from '@/ui/kit';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';
import { GroupNameInput } from './GroupNameInput';

interface GroupNameFormProps {
  initialName: string;
  /** The group's name. Saving is disabled while the text field contains this name. */
  currentName: string;
  onCancel: () => void;
  /** Called at most once, with a valid new name. */
  onSave: (name: string) => void;
}

/** A text field for a group's new name, below a header with buttons to cancel and to save. */
export function GroupNameForm({ initialName, currentName, onCancel, onSave }: GroupNameFormProps) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState(initialName);
  const name = truncate(draft, GROUP_NAME_LIMIT).trim();
  const canSave = name !== '' && name !== currentName.trim();
  // The user may press both the button and the return key.
  const isSaved = useRef(false);
  const save = () => {
    if (!canSave || isSaved.current) return;
    isSaved.current = true;
    onSave(name);
  };
  return (
    <>
      <View className="mb-2 min-h-12 w-full flex-row items-center justify-between px-1">
        <Button
          {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
          text={t('取消')}
          className="min-h-11 min-w-16 px-1"
          textClassName="text-[16px] text-text/70"
          onPress={onCancel}
        />
        <Text
          role="heading"
          numberOfLines={1}
          className="shrink text-[17px] font-bold leading-[22px] text-text"
        >
          {t('修改群名称')}
        </Text>
        <Button
          {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
          text={t('完成')}
          disabled={!canSave}
          className="min-h-11 min-w-16 px-1"
          textClassName={cn(
            'text-[16px] font-bold',
            canSave ? 'text-[#F25483] dark:text-primary' : 'text-text/70',
          )}
          onPress={save}
        />
      </View>
      <GroupNameInput
        value={draft}
        onChangeText={setDraft}
        onSubmitEditing={save}
        placeholder={t('群聊名称')}
      />
    </>
  );
}
