import { simulateModals } from './modals';
import { simulateKeyboard } from './keyboard';
import { simulateLayout, type TextMeasurer } from './layout';
import { createTextOverflowCheck } from './createTextOverflowCheck';
import { simulateRenderer, type ViewCommandHandler } from './renderer';
import { estimateTextSize } from './measureText';
import { simulateTouches } from './touch';
import { simulateTyping } from './typing';
import { ViewTree } from './ViewTree';
import type { LayoutNodeFactory } from './yoga';

interface ScreenOptions {
  platform: 'android' | 'ios';
  yoga: LayoutNodeFactory;
  /** Measures the text of a view. By default, its size is estimated. */
  measureText?: TextMeasurer;
  emit: (event: string, payload: unknown) => void;
  onProblem: (problem: string) => void;
}

/** Simulates the phone's screen: its views, layout, modals, keyboard and touches. */
export function simulateScreen({
  platform,
  yoga,
  measureText = estimateTextSize,
  emit,
  onProblem,
}: ScreenOptions) {
  const tree = new ViewTree();
  const layout = simulateLayout(tree, yoga, measureText);
  const dialogs = simulateModals(tree, platform, onProblem);
  const keyboard = simulateKeyboard(tree, layout, dialogs, platform, emit);
  const typing = simulateTyping(tree, platform, keyboard.focused, onProblem);
  const lines = createTextOverflowCheck(tree, layout, measureText, onProblem);
  tree.isModalOpen = dialogs.isOpen;

  const command: ViewCommandHandler = (view, name, args) => {
    if (name === 'focus') keyboard.focus(view);
    if (name === 'blur') keyboard.blur(view);
    if (name === 'scrollTo') layout.scroll(view, { x: Number(args[0]), y: Number(args[1]) });
    if (name === 'scrollToEnd') layout.scroll(view, { x: 0, y: Infinity });
    if (name === 'setTextAndSelection' && args[1] !== null) {
      typing.setTextByApp(view, Number(args[0]), String(args[1]));
    }
  };
  const { manager, dom } = simulateRenderer(tree, layout, command, () => {
    layout.layOut();
    dialogs.update();
    keyboard.update();
    typing.update();
    if (platform === 'ios') lines.update();
  });

  return {
    manager,
    dom,
    tree,
    ...layout,
    dialogs,
    keyboard,
    typing,
    command,
    ...simulateTouches(tree, layout, platform),
    animate: (tag: number, props: Record<string, unknown>) => {
      tree.animate(tag, props);
      layout.invalidate();
    },
  };
}

export type SimulatedScreen = ReturnType<typeof simulateScreen>;
