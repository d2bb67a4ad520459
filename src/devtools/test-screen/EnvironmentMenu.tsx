import { useState } from 'react';
import { Text } from 'react-native';
import type { ApiEnvironment } from '@/core/api/types';
import { showAlert } from '@/platform/alert';
import { Button, PressMenu, type ScreenPoint } from '@/ui/kit';
import { isEvaluating } from '../prompt-evaluation/evaluationRun';

const ENVIRONMENTS: ApiEnvironment[] = ['test', 'beta', 'prod'];

interface EnvironmentMenuProps {
  environment: ApiEnvironment;
  onChoose: (environment: ApiEnvironment) => void;
}

/** The backend that the app speaks to. */
export function EnvironmentMenu({ environment, onChoose }: EnvironmentMenuProps) {
  const [place, setPlace] = useState<ScreenPoint>();
  const choose = (name: ApiEnvironment) =>
    isEvaluating()
      ? showAlert('評測執行中', '請等待本次評測完成後再切換 API ENV。')
      : onChoose(name);
  return (
    <>
      <Button
        text={`API ENV: ${environment}`}
        aria-haspopup="menu"
        className="min-h-11 rounded-2xl border border-text/20 px-4"
        onPress={({ currentTarget }) =>
          currentTarget.measureInWindow((x, y, _, height) => setPlace({ x, y: y + height }))
        }
      />
      {place ? (
        <PressMenu
          label="API ENV"
          at={place}
          onClose={() => setPlace(undefined)}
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
