import { useState } from 'react';
import { Text } from 'react-native';
import type { ApiEnvironment } from '@/core/api/types';
import { showAlert } from '@/platform/alert';
import { Button, ContextMenu, type PressPoint } from '@/ui/kit';
import { isPromptEvaluationRunning } from '../prompt-evaluation/evaluationRun';

const ENVIRONMENTS: ApiEnvironment[] = ['test', 'beta', 'prod'];

interface EnvironmentMenuProps {
  environment: ApiEnvironment;
  onChoose: (environment: ApiEnvironment) => void;
}

/** Lets developers switch the API client to another backend. */
export function EnvironmentMenu({ environment, onChoose }: EnvironmentMenuProps) {
  const [menuPosition, setMenuPosition] = useState<PressPoint>();
  const choose = (name: ApiEnvironment) => {
    if (isPromptEvaluationRunning())
      showAlert('評測執行中', '請等待本次評測完成後再切換 API ENV。');
    else onChoose(name);
  };
  return (
    <>
      <Button
        text={`API ENV: ${environment}`}
        aria-haspopup="menu"
        className="min-h-11 rounded-2xl border border-text/20 px-4"
        onPress={({ currentTarget }) =>
          currentTarget.measureInWindow((x, y, _, height) => setMenuPosition({ x, y: y + height }))
        }
      />
      {menuPosition ? (
        <ContextMenu
          label="API ENV"
          at={menuPosition}
          onClose={() => setMenuPosition(undefined)}
          items={ENVIRONMENTS.map((name) => ({
            text: name,
            icon: name === environment ? <Text className="text-text">✓</Text> : undefined,
            onPress: () => choose(name),
          }))}
        />
      ) : null}
    </>
  );
}
