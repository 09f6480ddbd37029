/** Emoji in texts and reactions, both built-in and custom. */
export { EmojiMarks, type EncodedText, stripMarks } from './emoji-marks';
export { type EmojiPart, onlyEmoji, splitEnts, type TextPart } from './entities';
export {
  type EmojiRecord,
  emojiUrl,
  findEmoji,
  getOfficialEmoji,
  isEmojiId,
  officialXml,
  reactionCustomId,
  reactionKey,
  reactionName,
  rememberEmoji,
} from './official';
export { dropPackCache, fetchPack, isFreshPack, packKey, usePacks } from './packs';
