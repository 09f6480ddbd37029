/** Colours for text on any background. All are written as #rrggbb. */

type Light = readonly [red: number, green: number, blue: number];

const lightOf = (colour: string): Light => {
  const part = (from: number) => parseInt(colour.slice(from, from + 2), 16);
  return [part(1), part(3), part(5)];
};

/** The brightness that the eye sees, from 0 to 1. */
function brightness(light: Light): number {
  const [red, green, blue] = light.map((part) => {
    const share = part / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  }) as [number, number, number];
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrastOf(one: Light, other: Light): number {
  const [darker, brighter] = [brightness(one), brightness(other)].sort((a, b) => a - b) as [
    number,
    number,
  ];
  return (brighter + 0.05) / (darker + 0.05);
}

export const contrast = (one: string, other: string): number =>
  contrastOf(lightOf(one), lightOf(other));

const written = (light: Light): string =>
  `#${light.map((part) => part.toString(16).padStart(2, '0')).join('')}`;

const mix = (one: Light, other: Light, share: number) =>
  one.map((part, index) => Math.round(part + (other[index]! - part) * share)) as never as Light;

/** The colour seen where `colour` covers the ground with this opacity, from 0 to 1. */
export const veiled = (ground: string, colour: string, share: number): string =>
  written(mix(lightOf(ground), lightOf(colour), share));

/** The contrast that text needs. For icons and bars, 3 is enough. */
const OF_WORDS = 4.5;
/** On a ground this bright, black and white have the same contrast. */
const MIDDLE = 0.18;
const STEPS = 50;

const found = new Map<string, string>();

/** Darkens or lightens the colour until its contrast to the ground is at least `least`. */
export function legible(colour: string, ground: string, least = OF_WORDS): string {
  const key = `${colour}${ground}${least}`;
  let answer = found.get(key);
  if (answer === undefined) {
    answer = search(lightOf(colour), lightOf(ground), least);
    found.set(key, answer);
  }
  return answer;
}

function search(colour: Light, ground: Light, least: number): string {
  const end = brightness(ground) > MIDDLE ? 0 : 255;
  let mixed = colour;
  for (let step = 1; step <= STEPS && contrastOf(mixed, ground) < least; step += 1) {
    mixed = mix(colour, [end, end, end], step / STEPS);
  }
  return written(mixed);
}
