import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { queryKeys } from '@/core/query';
import { getVoiceList, type VoiceList } from '@/core/remote-config';
import { ListStandIn } from '@/ui/kit';
import { SectionTitle } from './SectionTitle';
import { Segments } from './Segments';
import { VoiceCard } from './VoiceCard';

type VoiceGender = keyof VoiceList;

interface VoiceExamplesProps {
  currentVoiceId?: string;
  /** The voice that the role has now. */
  defaultVoiceId?: string;
  onChange: (voiceId: string, voiceName: string) => void;
}

/** Follows the role's voice. What the user chooses stands until that voice or the list changes. */
function useGenderTab(voices?: VoiceList, savedId?: string) {
  const [own, setOwn] = useState<{ gender: VoiceGender; voices?: VoiceList; savedId?: string }>();
  const isFemale = voices?.female.some(({ id }) => id === savedId);
  const followed: VoiceGender = isFemale ? 'female' : 'male';
  const hasNewLead = voices && savedId && (own?.voices !== voices || own.savedId !== savedId);
  return {
    gender: own && !hasNewLead ? own.gender : followed,
    setGender: (gender: VoiceGender) => setOwn({ gender, voices, savedId }),
  };
}

/** The voices that the app brings. */
export function VoiceExamples({ currentVoiceId, defaultVoiceId, onChange }: VoiceExamplesProps) {
  const { t, i18n } = useTranslation();
  // Their names are in the user's language.
  const list = useQuery({
    queryKey: [queryKeys.voices, i18n.language],
    queryFn: getVoiceList,
  });
  const voices = list.data;
  const { gender, setGender } = useGenderTab(voices, defaultVoiceId);

  return (
    <View className="gap-3">
      <View className="flex-row flex-wrap items-center justify-between gap-2">
        <SectionTitle text={t('可选音色列表')} />
        <Segments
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
        <ListStandIn
          isLoading={list.isLoading}
          isError={list.isError}
          onRetry={() => void list.refetch()}
        />
      )}
    </View>
  );
}
