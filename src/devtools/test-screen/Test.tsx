import { Redirect } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { apiClient } from '@/core/api';
import type { ApiEnvironment } from '@/core/api/types';
import { Navbar, useKeyboardPadding } from '@/ui/kit';
import { CollapsibleTestSection } from '../parts/CollapsibleTestSection';
import { PromptEvaluationPanel } from '../prompt-evaluation/PromptEvaluationPanel';
import { HotUpdaterTest } from '../updates/HotUpdaterTest';
import { ApiSection } from './ApiSection';
import { StoryModePromptEditor } from './StoryModePromptEditor';
import { LocalDbTest } from './LocalDbTest';
import { StoredValueList } from './StoredValueList';
import { useCanUseDevtools } from './useCanUseDevtools';
import { useEditableStorageEntries } from './useEditableStorageEntries';

/**
 * The screen with the tools for testers and developers. Redirects all other users to the first tab.
 */
export function Test() {
  const canUseTools = useCanUseDevtools();
  const keyboardPadding = useKeyboardPadding();
  if (canUseTools === false) return <Redirect href="/" />;
  return (
    <Animated.View style={[{ flex: 1 }, keyboardPadding]} className="bg-background">
      <Navbar title="TEST" />
      {canUseTools ? <DeveloperTools /> : null}
    </Animated.View>
  );
}

function DeveloperTools() {
  const [environment, setEnvironment] = useState(apiClient.getEnv);
  const stored = useEditableStorageEntries();
  const switchTo = (next: ApiEnvironment) => {
    apiClient.switchEnv(next);
    setEnvironment(next);
    stored.read();
  };
  return (
    <StoredValueList
      stored={stored}
      header={
        <View className="gap-3">
          <HotUpdaterTest />
          <ApiSection environment={environment} onSwitch={switchTo} onStored={stored.read} />
          <LocalDbTest />
          <StoryModePromptEditor onStored={stored.read} />
          <CollapsibleTestSection
            title="Prompt 效果評測"
            summary={`API: ${environment} · JSON / HTML`}
          >
            <PromptEvaluationPanel />
          </CollapsibleTestSection>
        </View>
      }
    />
  );
}
