/** The native side of rendering: keeps the views, reports their sizes, finds what phones refuse. */

export interface View {
  tag: number;
  name: string;
  props: Record<string, any>;
  /** React finds the view of an event by it. */
  handle: unknown;
  children: View[];
}

type Handler = (handle: unknown, event: string, payload: object) => void;

const SIZE = { x: 0, y: 0, width: 360, height: 56 };
const SCREEN = { x: 0, y: 0, width: 360, height: 780 };
const INSETS = { top: 24, bottom: 16, left: 0, right: 0 };

const withAllIn = (views: View[]): View[] =>
  views.flatMap((view) => [view, ...withAllIn(view.children)]);

/** The texts in a view, in their order. */
export const textsIn = (views: View[]): string[] =>
  withAllIn(views).flatMap(({ name, props }) =>
    name === 'RCTRawText' ? [String(props.text)] : [],
  );

function looseTexts(views: View[], inText = false): string[] {
  return views.flatMap(({ name, props, children }) => {
    if (name === 'RCTRawText') return inText ? [] : [String(props.text)];
    return looseTexts(children, /^RCT(Virtual)?Text$/.test(name) || (inText && name !== 'RCTView'));
  });
}

const isModal = ({ name }: View) => name.includes('ModalHostView');
const isWindow = (view: View) =>
  isModal(view)
    ? view.props.visible !== false || view.props.animationType !== 'none'
    : view.name === 'RNSScreen' && /modal/i.test(view.props.stackPresentation ?? '');
const outermost = (views: View[], fits: (view: View) => boolean): View[] =>
  views.flatMap((view) => (fits(view) ? [view] : outermost(view.children, fits)));

/** iOS shows a window only from within the one in front. The router handles its own screens. */
function hiddenWindows(views: View[]): View[] {
  const [first, ...others] = outermost(views, isWindow);
  if (!first) return [];
  const hidden = isModal(first) ? others : others.filter(isModal);
  return [...hidden, ...[first, ...others].flatMap(({ children }) => hiddenWindows(children))];
}

const changed = (view: View, props: object, children: View[]): View => ({
  ...view,
  props: { ...view.props, ...props },
  children,
});

export class Drawing {
  views: View[] = [];
  changedAt = performance.now();
  #handler: Handler = () => {};
  readonly #measured = new Set<number>();
  readonly #leaving = new Set<number>();

  constructor(
    private readonly platform: string,
    private readonly copy: <Data>(data: Data) => Data,
    private readonly onFault: (fault: string) => void,
  ) {}

  /** Presses the first button with this name, or the first of all, in the window or screen in front. */
  press(label?: string): boolean {
    const all = withAllIn(this.views);
    const front = all.findLast(isModal) ?? all.findLast(({ name }) => name === 'RNSScreen');
    const button = withAllIn(front?.children ?? []).find(
      ({ props }) => props.onClick && (!label || props.accessibilityLabel === label),
    );
    if (button) this.#send(button, 'topClick', { pageX: 300, pageY: 40 });
    return !!button;
  }

  /** Presses the back button while a window is open. */
  closeWindow(): boolean {
    const front = withAllIn(this.views).findLast(isModal);
    if (front) this.#send(front, 'topRequestClose');
    return !!front;
  }

  #send(view: View, event: string, payload: object = {}) {
    this.#handler(view.handle, event, this.copy({ target: view.tag, ...payload }));
  }

  #complete(views: View[]) {
    this.views = views;
    this.changedAt = performance.now();
    for (const text of looseTexts(views)) this.onFault(`Text outside <Text>: "${text}"`);
    if (this.platform === 'ios') {
      for (const view of hiddenWindows(views)) {
        this.onFault(`A window that iOS doesn't show beside another: ${textsIn([view]).join(' ')}`);
      }
    }
    this.#visit(views);
  }

  #visit(views: View[]) {
    for (const view of views) {
      if (this.platform === 'ios' && isModal(view)) this.#dismiss(view);
      if (!this.#measured.has(view.tag)) {
        this.#measured.add(view.tag);
        const layout = view.name.includes('ScrollView') ? SCREEN : SIZE;
        if (view.props.onLayout) setTimeout(() => this.#send(view, 'topLayout', { layout }));
        if (view.name === 'RNCSafeAreaProvider') {
          const room = { insets: INSETS, frame: SCREEN };
          setTimeout(() => this.#send(view, 'topInsetsChange', room));
        }
      }
      this.#visit(view.children);
    }
  }

  /** Closes an iOS window with its animation, and reports the end. */
  #dismiss(view: View) {
    const { visible, animationType } = view.props;
    if (visible !== false && this.#leaving.has(view.tag)) {
      this.onFault(
        `A window that opens again stays on iOS, invisible: ${textsIn([view]).join(' ')}`,
      );
    }
    if (visible !== false || this.#leaving.has(view.tag)) return;
    this.#leaving.add(view.tag);
    setTimeout(() => this.#send(view, 'topDismiss'), animationType === 'none' ? 5 : 350);
  }

  /**
   * The interface that React calls. It doesn't change rendered views, but copies them and gives the
   * copy its children again.
   */
  readonly manager = {
    registerEventHandler: (handler: Handler) => (this.#handler = handler),
    createNode: (tag: number, name: string, _root: number, props: object, handle: unknown) => ({
      tag,
      name,
      props: { ...props },
      handle,
      children: [],
      REANIMATED_MAGIC_KEY: true, // Reanimated knows native objects by it
    }),
    cloneNodeWithNewChildren: (view: View) => ({ ...view, children: [] }),
    cloneNodeWithNewChildrenAndProps: (view: View, props: object) => changed(view, props, []),
    cloneNodeWithNewProps: (view: View, props: object) => changed(view, props, [...view.children]),
    createChildSet: () => [],
    appendChild: (view: View, child: View) => void view.children.push(child),
    appendChildToSet: (views: View[], view: View) => void views.push(view),
    completeRoot: (root: number, views: View[]) => root === 1 && this.#complete(views),
    dispatchCommand() {},
    sendAccessibilityEvent() {},
    setIsJSResponder() {},
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_getCurrentEventPriority: () => 32,
  };
}
