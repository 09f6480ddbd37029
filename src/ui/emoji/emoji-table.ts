import type { TextKey } from '@/i18n';

/** The plain emoji that are offered, by subject. */
export const EMOJI_TABLE: readonly { title: TextKey; emoji: readonly string[] }[] = [
  {
    title: 'EmojiGifPanel.faces',
    emoji:
      '😀 😃 😄 😁 😆 😅 😂 🤣 🥲 😊 😇 🙂 🙃 😉 😌 😍 🥰 😘 😗 😙 😚 😋 😛 😝 😜 🤪 🤨 🧐 🤓 😎 🥸 🤩 🥳 😏 😒 😞 😔 😟 😕 🙁 😣 😖 😫 😩 🥺 😢 😭 😤 😠 😡 🤬 🤯 😳 🥵 🥶 😱 😨 😰 😥 😓 🤗 🤔 🫡 🤭 🤫 🤥 😶 😐 😑 😬 🙄 😯 😦 😧 😮 😲 🥱 😴 🤤 😪 😵 🤐 🥴 🤢 🤮 🤧 😷 🤒 🤕'.split(
        ' ',
      ),
  },
  {
    title: 'EmojiGifPanel.handsEmojigifpanel',
    emoji:
      '👍 👎 👏 🙌 🫶 👐 🤲 🙏 🤝 ✌️ 🤞 🫰 🤟 🤘 👌 🤌 🤏 👈 👉 👆 👇 ☝️ ✋ 🤚 🖐️ 🖖 👋 🤙 💪 🦾 ✍️ 🫵'.split(
        ' ',
      ),
  },
  {
    title: 'EmojiGifPanel.heartsEmojigifpanel',
    emoji:
      '❤️ 🧡 💛 💚 💙 💜 🖤 🤍 🤎 💔 ❤️‍🔥 💕 💞 💓 💗 💖 💘 💝 💯 ✨ 🔥 ⭐ 🌟 💫 ⚡ 🎉 🎊 🎁 🏆 🥇 🎯'.split(
        ' ',
      ),
  },
  {
    title: 'EmojiGifPanel.workEmojigifpanel',
    emoji:
      '💼 📈 📉 📊 💰 💵 💸 🪙 💳 🧾 📌 📍 📎 🖇️ 📝 ✏️ 📚 📖 🎓 💡 🧠 🛠️ ⚙️ 💻 📱 ⌚ 📷 🎥 🎙️ 🎧 📣 📢 🔔 ⏰ ⏳ ✅ ❌ ⚠️ 🚀 🧩'.split(
        ' ',
      ),
  },
  {
    title: 'EmojiGifPanel.foodEmojigifpanel',
    emoji: '☕ 🍵 🥤 🍔 🍕 🌯 🥙 🍗 🍖 🥗 🍰 🍩 🍪 🍫 🍉 🍓 🍇 🍎 🍌 🥑 🌶️ 🍿'.split(' '),
  },
  {
    title: 'EmojiGifPanel.placesEmojigifpanel',
    emoji: '🏠 🏢 🕌 🏟️ 🏝️ 🌍 ✈️ 🚗 🚕 🏍️ 🚲 ⛽ 🗺️ ⛰️ 🌙 ☀️ 🌧️ ❄️ 🌈'.split(' '),
  },
];
