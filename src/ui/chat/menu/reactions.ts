/** What people can react with, by the keys under which the server keeps reactions. */

/** "\uFE0F" asks for the drawn heart rather than the printed one. */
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
