import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView } from 'react-native';
import { ChoiceList, GradientButton, SheetInModal, ThemedText } from '@/ui/kit';
import { useScrollPropsIfContentOverflows } from '@/ui/kit/overlay/useScrollPropsIfContentOverflows';
import {
  getReplySettingOptions,
  type ReplySettingKey,
  type ReplySettingValue,
} from './replySettingOptions';

interface ReplySettingOptionsModalProps {
  type: ReplySettingKey;
  value: ReplySettingValue;
  onSave: (value: ReplySettingValue) => void;
  onClose: () => void;
}

interface ResponseSettingsSelectModalProps extends Omit<ReplySettingOptionsModalProps, 'type'> {
  show: boolean;
  /** The setting to change. The sheet stays closed without it. */
  type?: ReplySettingKey;
}

export function ResponseSettingsSelectModal({
  show,
  type,
  ...props
}: ResponseSettingsSelectModalProps) {
  if (!show || !type) return null;
  // If the value changes while the sheet is open, for example on another device, the new key resets
  // the selection.
  return <ReplySettingOptionsModal key={`${type} ${props.value}`} type={type} {...props} />;
}

function ReplySettingOptionsModal({ type, value, onSave, onClose }: ReplySettingOptionsModalProps) {
  const { t } = useTranslation();
  const scroll = useScrollPropsIfContentOverflows();
  const { title, description, options } = getReplySettingOptions(type);
  const currentIndex = options.findIndex((option) => option.value === value);
  // The index of the selected option. `ChoiceList` cannot use the options' values themselves,
  // because some of them are booleans.
  const [chosenIndex, setChosenIndex] = useState(currentIndex);

  return (
    <SheetInModal show title={title} onClose={onClose}>
      {description ? (
        <ThemedText type="comment" className="mb-3 px-4 text-center text-text/70">
          {description}
        </ThemedText>
      ) : null}
      <ScrollView {...scroll} className="w-full grow-0">
        <ChoiceList
          label={title}
          choices={options.map(({ label }, index) => ({ value: index, label }))}
          value={chosenIndex}
          onChoose={setChosenIndex}
        />
      </ScrollView>
      <GradientButton
        text={t('保存')}
        disabled={chosenIndex === currentIndex}
        className="mt-4 w-full"
        onPress={() => {
          const option = options[chosenIndex];
          if (option) onSave(option.value);
          onClose();
        }}
      />
    </SheetInModal>
  );
}
