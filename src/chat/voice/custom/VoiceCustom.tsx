import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { HelpIcon, RequiredIcon } from '@/ui/icons';
import { Button, Navbar, PageTopGradient, ThemedText } from '@/ui/kit';
import { SaveBar } from '../../style/page/SaveBar';
import { VoiceNameInput } from '../VoiceNameInput';
import { VoiceUploadHint } from './VoiceUploadHint';
import { useVoiceCloning } from './useVoiceCloning';
import { VoiceGenerateBtn } from './VoiceGenerateBtn';
import { VoiceUploadBtn } from './VoiceUploadBtn';

const FieldTitle = ({ text }: { text: string }) => (
  <View className="flex-row items-center gap-1">
    <ThemedText className="font-medium">{text}</ThemedText>
    <RequiredIcon />
  </View>
);

/** The screen where the user clones a voice from a recording. */
export function VoiceCustom() {
  const { t } = useTranslation();
  const cloning = useVoiceCloning();
  const openHelp = () => {
    sensorTrack.click('help_icon_click');
    router.push('/chat/voice/upload-file-help');
  };
  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <Navbar
        transparent
        title={t('定制音色')}
        right={
          <Button
            accessibilityLabel={t('上传音色文件')}
            className="-mr-2.5 h-11 w-11 rounded-full"
            onPress={openHelp}
          >
            <HelpIcon />
          </Button>
        }
      />
      <ScrollView
        className="flex-1"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="gap-5 px-4 pb-8 pt-2"
      >
        <View className="gap-2.5 rounded-3xl bg-surface p-5">
          <FieldTitle text={t('音色名称')} />
          <VoiceNameInput
            value={cloning.name}
            placeholder={t('给音色起个名字吧')}
            onChangeText={cloning.setName}
          />
          <FieldTitle text={t('音色文件')} />
          <VoiceUploadHint />
          <View className="pt-1">
            <VoiceUploadBtn
              file={cloning.file?.uri}
              updateFile={cloning.setFile}
              disableDelete={cloning.isCloning}
            />
          </View>
        </View>
        <VoiceGenerateBtn
          state={cloning.step}
          clone={cloning.clonedVoice}
          onPress={cloning.startCloning}
        />
      </ScrollView>
      <SaveBar pageColor="background" disabled={!cloning.canSave} onSave={cloning.save} />
    </View>
  );
}
