import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { queryKeys } from '@/core/query';
import { getVoiceList, type VoiceList } from '@/core/remote-config';
import { ListPlaceholder } from '@/ui/kit';
import { SectionTitle } from './SectionTitle';
import { SegmentedControl } from './SegmentedControl';
import { VoiceCard } from './VoiceCard';

type VoiceGender = keyof VoiceList;

interface VoiceExamplesProps {
  currentVoiceId?: string;
  /** Id of the voice that is saved for the role. */
  defaultVoiceId?: string;
  onChange: (voiceId: string, voiceName: string) => void;
}

/**
 * The gender tab that the user has pressed, with the list of voices and the role's saved voice at
 * that time. If the list or the saved voice changes, the pressed tab is forgotten, and the tab of
 * the saved voice is selected.
 */
interface PressedGenderTab {
  gender: VoiceGender;
  voices?: VoiceList;
  savedVoiceId?: string;
}

/**
 * Returns the selected tab. By default, this is the gender of the role's saved voice. A tab that
 * the user has pressed stays selected until the saved voice or the list of voices changes.
 */
function useGenderTab(voices?: VoiceList, savedVoiceId?: string) {
  const [pressed, setPressed] = useState<PressedGenderTab>();
  const isSavedVoiceFemale = voices?.female.some(({ id }) => id === savedVoiceId) ?? false;
  const savedGender: VoiceGender = isSavedVoiceFemale ? 'female' : 'male';

  const isSavedGenderKnown = voices !== undefined && Boolean(savedVoiceId);
  const hasChanged = pressed?.voices !== voices || pressed?.savedVoiceId !== savedVoiceId;
  const isPressedTabValid = pressed !== undefined && !(isSavedGenderKnown && hasChanged);
  return {
    gender: isPressedTabValid ? pressed.gender : savedGender,
    setGender: (gender: VoiceGender) => setPressed({ gender, voices, savedVoiceId }),
  };
}

/** The built-in voices. */
export function VoiceExamples({ currentVoiceId, defaultVoiceId, onChange }: VoiceExamplesProps) {
  const { t, i18n } = useTranslation();
  // The query key contains the language, because the server returns translated names.
  const voicesQuery = useQuery({
    queryKey: [queryKeys.voices, i18n.language],
    queryFn: getVoiceList,
  });
  const voices = voicesQuery.data;
  const { gender, setGender } = useGenderTab(voices, defaultVoiceId);

  return (
    <View className="gap-3">
      <View className="flex-row flex-wrap items-center justify-between gap-2">
        <SectionTitle text={t('可选音色列表')} />
        <SegmentedControl
          isSmall
          label={t('可选音色列表')}
          choices={[
            { value: 'male', title: t('男声') },
            { value: 'female', title: t('女声') },
          ]}
          value={gender}
          onChange={setGender}
        />
      </View>
      {voices ? (
        <View
          role="radiogroup"
          aria-label={t('可选音色列表')}
          className="flex-row flex-wrap justify-between gap-y-2.5"
        >
          {voices[gender].map((voice) => (
            <VoiceCard
              key={voice.id}
              voice={voice}
              isChosen={voice.id === currentVoiceId}
              onChoose={() => onChange(voice.id, voice.name)}
            />
          ))}
        </View>
      ) : (
        <ListPlaceholder
          isLoading={voicesQuery.isLoading}
          isError={voicesQuery.isError}
          onRetry={() => void voicesQuery.refetch()}
        />
      )}
    </View>
  );
}
