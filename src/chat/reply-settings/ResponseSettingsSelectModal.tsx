import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView } from 'react-native';
import { ChoiceList, GradientButton, SheetInModal, ThemedText } from '@/ui/kit';
import { useScrollPropsIfContentOverflows } from '@/ui/kit/overlay/useScrollPropsIfContentOverflows';
import {
  getReplySettingOptions,
  type ReplySettingKey,
  type ReplySettingOption,
  type ReplySettingValue,
} from './replySettingOptions';

interface ResponseSettingsSelectModalProps {
  show: boolean;
  /** The setting to change. The sheet stays closed without it. */
  type?: ReplySettingKey;
  value: ReplySettingValue;
  onSave: (value: ReplySettingValue) => void;
  onClose: () => void;
}

/** The sheet in which the user selects the value of a reply setting. */
export function ResponseSettingsSelectModal({
  show,
  type,
  value,
  onSave,
  onClose,
}: ResponseSettingsSelectModalProps) {
  if (!show || !type) return null;
  const { title, description, options } = getReplySettingOptions(type);
  const save = (newValue: ReplySettingValue) => {
    onSave(newValue);
    onClose();
  };
  return (
    <SheetInModal show title={title} onClose={onClose}>
      {description ? (
        <ThemedText type="comment" className="mb-3 px-4 text-center text-text/70">
          {description}
        </ThemedText>
      ) : null}
      {/*
       * If the value changes while the sheet is open, for example on another device, the new key
       * resets the selection.
       */}
      <OptionForm key={String(value)} label={title} options={options} value={value} onSave={save} />
    </SheetInModal>
  );
}

interface OptionFormProps {
  label: string;
  options: ReplySettingOption[];
  /** The saved value. */
  value: ReplySettingValue;
  onSave: (value: ReplySettingValue) => void;
}

/** A list of options, and the button that saves the selected one. */
function OptionForm({ label, options, value, onSave }: OptionFormProps) {
  const { t } = useTranslation();
  const scroll = useScrollPropsIfContentOverflows();
  const [chosenValue, setChosenValue] = useState(value);
  return (
    <>
      <ScrollView {...scroll} className="w-full grow-0">
        <ChoiceList label={label} choices={options} value={chosenValue} onChoose={setChosenValue} />
      </ScrollView>
      <GradientButton
        text={t('保存')}
        disabled={chosenValue === value}
        className="mt-4 w-full"
        onPress={() => onSave(chosenValue)}
      />
    </>
  );
}
