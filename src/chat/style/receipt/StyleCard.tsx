/*
 * Shows a read receipt style as a selectable tile with a small sample message. The sample gets no
 * `colors`, so unlike the preview it ignores the chat's custom bubble colours. Samples wider than
 * 104 points are scaled down.
 */
import { useTranslation } from 'react-i18next';
import { ScaledDownSampleMessage } from '../page/ScaledDownSampleMessage';
import { StyleTile } from '../page/StyleTiles';
import type { ReadReceiptOption } from './useReadReceiptOptions';
import { SampleMessage } from './SampleMessage';

interface StyleCardProps {
  option: ReadReceiptOption;
  isChosen: boolean;
  onPress: () => void;
}

export function StyleCard({ option, isChosen, onPress }: StyleCardProps) {
  const { t } = useTranslation();
  return (
    <StyleTile name={option.name} isChosen={isChosen} onPress={onPress}>
      <ScaledDownSampleMessage>
        <SampleMessage sender="user" themeKey={option.key} text={t('早安')} textColor="#ffffff" />
      </ScaledDownSampleMessage>
    </StyleTile>
  );
}
