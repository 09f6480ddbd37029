import type { CSSProperties } from 'react';
import { type IconProps, isTurned, Pictogram } from './Pictogram';

/** Icons that have been rendered once. Lists have hundreds, and copying a node is cheap. */
const drawn = new Map<string, Node>();

function copyInto(element: HTMLElement | null, key: string): void {
  if (!element) return;
  const { firstChild } = element;
  const copy = drawn.get(key);
  if (firstChild && !copy) drawn.set(key, firstChild.cloneNode(true));
  else if (copy && !firstChild) element.append(copy.cloneNode(true));
}

const placeOf = (size: number, turned: boolean): CSSProperties => ({
  display: 'flex',
  flexShrink: 0,
  width: size,
  height: size,
  transform: turned ? 'scaleX(-1)' : undefined,
});

/** An icon, hidden from screen readers: the control around it has a name. */
export function Icon({ name, size = 22, color = '#000', width = 1.8 }: IconProps) {
  const key = `${name} ${size} ${color} ${width}`;
  return (
    <div
      key={key}
      aria-hidden
      style={placeOf(size, isTurned(name))}
      ref={(element) => copyInto(element, key)}
    >
      {!drawn.has(key) && <Pictogram name={name} size={size} color={color} width={width} />}
    </div>
  );
}
