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
  /** Id of the voice that the user has selected on this screen. */
  currentVoiceId?: string;
  /** Id of the voice that is saved for the role. */
  defaultVoiceId?: string;
  onChange: (voiceId: string, voiceName: string) => void;
}

/** Returns the tab that contains a voice, or "male" for cloned voices, which are in neither tab. */
const findGenderTab = (voices?: VoiceList, voiceId?: string): VoiceGender =>
  voices?.female.some(({ id }) => id === voiceId) ? 'female' : 'male';

/** A list of the built-in voices, from which the user can choose one for the role. */
export function VoiceExamples(props: VoiceExamplesProps) {
  const { i18n } = useTranslation();
  // The query key contains the language, because the server returns translated names.
  const voicesQuery = useQuery({
    queryKey: [queryKeys.voices, i18n.language],
    queryFn: getVoiceList,
  });
  const voices = voicesQuery.data;
  return (
    <View className="gap-3">
      {/* The key remounts the tabs when the list has loaded or the saved voice has changed, to
          select the tab of the saved voice. */}
      <VoiceTabs key={voices && props.defaultVoiceId} voices={voices} {...props} />
      {voices ? null : (
        <ListPlaceholder
          isLoading={voicesQuery.isLoading}
          isError={voicesQuery.isError}
          onRetry={() => void voicesQuery.refetch()}
        />
      )}
    </View>
  );
}

function VoiceTabs({
  voices,
  currentVoiceId,
  defaultVoiceId,
  onChange,
}: VoiceExamplesProps & { voices?: VoiceList }) {
  const { t } = useTranslation();
  const [gender, setGender] = useState(findGenderTab(voices, defaultVoiceId));
  return (
    <>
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
      ) : null}
    </>
  );
}
