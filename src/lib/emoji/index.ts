/** Emoji in texts and as reactions: the built-in set, custom ones, and texts that hold them. */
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
