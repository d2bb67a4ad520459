import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { ResetSvg, Selected, TrashIcon, VoiceRowBackground } from '@/ui/icons';
import { PlayIcon } from '@/ui/icons/PlayIcon';
import { ContextMenu, ThemedText, useMenuGestures, type PressPoint } from '@/ui/kit';
import type { VoiceProfile } from '../service/voiceApi';
import { useIsNarrowScreen } from '../useIsNarrowScreen';
import { useVoiceSample } from './useVoiceSample';

export interface VoicePlayerProps {
  voice: VoiceProfile;
  currentVoiceId?: string;
  /** Called on each press, even if the voice is already selected. */
  onChange: (voiceId: string, voiceName: string) => void;
  /** Called by the menu that a long press opens. */
  onLongPressRename: (voice: VoiceProfile) => void;
  /** Called by the menu that a long press opens. */
  onLongPressDelete: (voice: VoiceProfile) => void;
}

/**
 * A row in the list of the user's cloned voices. A press selects the voice, and plays or pauses its
 * sample. A long press opens a menu, in which the user can rename or delete the voice.
 */
export function VoicePlayer({
  voice,
  currentVoiceId,
  onChange,
  onLongPressRename,
  onLongPressDelete,
}: VoicePlayerProps) {
  const { t } = useTranslation();
  const { voiceId, title = '', previewAudioUrl } = voice;
  const isChosen = voiceId === currentVoiceId;
  const isNarrow = useIsNarrowScreen();
  const sample = useVoiceSample(previewAudioUrl, isChosen);
  const [menuPosition, setMenuPosition] = useState<PressPoint>();
  const menuGestures = useMenuGestures(setMenuPosition);

  const row = (
    <View
      className={cn(
        'min-h-[60px] flex-row items-center gap-3 overflow-hidden rounded-[20px] border-[1.5px] px-4',
        isChosen ? 'border-primary' : 'border-transparent',
      )}
    >
      <VoiceRowBackground isChosen={isChosen} hidesWave={isNarrow} />
      <PlayIcon playing={sample.isPlaying} />
      <ThemedText numberOfLines={1} className="flex-1 font-medium">
        {title}
      </ThemedText>
      {isChosen ? (
        <View>
          <Selected />
        </View>
      ) : null}
    </View>
  );

  return (
    <>
      <Pressable
        accessibilityRole="radio"
        aria-checked={isChosen}
        aria-label={title}
        className="rounded-[20px] active:opacity-80"
        onPress={() => {
          onChange(voiceId, title);
          sample.toggle();
        }}
        {...menuGestures}
      >
        {row}
      </Pressable>
      {menuPosition ? (
        <ContextMenu
          label={title}
          at={menuPosition}
          pressedViewCopy={row}
          onClose={() => setMenuPosition(undefined)}
          items={[
            {
              text: t('重新命名'),
              icon: <ResetSvg size={20} />,
              onPress: () => onLongPressRename(voice),
            },
            {
              text: t('删除'),
              icon: <TrashIcon />,
              isDestructive: true,
              onPress: () => onLongPressDelete(voice),
            },
          ]}
        />
      ) : null}
    </>
  );
}
