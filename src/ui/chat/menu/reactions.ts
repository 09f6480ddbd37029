/** The available reactions, by the keys that the server uses. */

/** "\uFE0F" selects the emoji heart instead of the text symbol. */
export const QUICK_REACTIONS: readonly string[] = [
  '\u2764\uFE0F',
  '👍',
  '👎',
  '🔥',
  '🥰',
  '👏',
  '😁',
];

export const MORE_REACTIONS: readonly string[] =
  '😂 😮 😢 🙏 🎉 💯 🤝 👀 🤔 😍 🤣 😎 🚀 💰 📈 📉 ✅ ❌ ⚡ 💪 🤩 😅 🥳 👌'.split(' ');
