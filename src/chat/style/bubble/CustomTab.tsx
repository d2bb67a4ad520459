import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ResetSvg } from '@/ui/icons';
import { Button, ListPlaceholder, ThemedText } from '@/ui/kit';
import { SaveBar } from '../page/SaveBar';
import { StyleListWithPreview } from '../page/StyleListWithPreview';
import { ColorSettingCard } from './ColorSettingCard';
import { ColorSheet } from './ColorSheet';
import type { BubbleColorField } from './customColors';
import { PreviewSection } from './PreviewSection';
import type { ColorEditor } from './useColorEditor';

interface CustomTabProps {
  editor: ColorEditor;
  /** Called after the colours were saved, unless the user has changed them again. */
  onSaved: () => void;
}

/** The tab in which the user chooses custom colours for the bubbles in a chat. */
export function CustomTab({ editor, onSaved }: CustomTabProps) {
  const isLoading = editor.savedStyleState === 'loading';
  const hasFailed = editor.savedStyleState === 'failed';
  return (
    <>
      {isLoading || hasFailed ? (
        <ListPlaceholder isLoading={isLoading} isError={hasFailed} onRetry={editor.loadAgain} />
      ) : (
        <ColorList editor={editor} />
      )}
      <SaveBar disabled={!editor.canSave} onSave={() => void editor.save(onSaved)} />
    </>
  );
}

/** A preview and the list of colours. A press on a colour opens the sheet that changes it. */
function ColorList({ editor }: { editor: ColorEditor }) {
  const { t } = useTranslation();
  const { colors } = editor;
  /** The colour that the user is editing in the sheet. Undefined while the sheet is closed. */
  const [editedField, setEditedField] = useState<BubbleColorField>();
  const cardProps = { colors, onPress: setEditedField };
  return (
    <>
      <StyleListWithPreview
        preview={<PreviewSection colors={colors} />}
        title={t('颜色设置')}
        action={<ResetButton onPress={editor.resetColors} />}
      >
        <ColorSettingCard
          title={t('我的气泡')}
          fields={['selfBackgroundColor', 'selfBorderColor', 'selfTextColor']}
          {...cardProps}
        />
        <ColorSettingCard
          title={t('对方气泡')}
          fields={['otherBackgroundColor', 'otherBorderColor', 'otherTextColor']}
          {...cardProps}
        />
      </StyleListWithPreview>
      {editedField ? (
        <ColorSheet
          color={colors[editedField]}
          onClose={() => setEditedField(undefined)}
          onConfirm={(color) => {
            editor.setColor(editedField, color);
            setEditedField(undefined);
          }}
        />
      ) : null}
    </>
  );
}

function ResetButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Button
      accessibilityLabel={t('重置')}
      className="min-h-11 gap-1.5 pl-4"
      slot={<ResetSvg size={14} />}
      onPress={onPress}
    >
      <ThemedText type="md" className="text-text/70">
        {t('重置')}
      </ThemedText>
    </Button>
  );
}
