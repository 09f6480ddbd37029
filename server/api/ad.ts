/*
 * Runs paid advertisements for communities, from submission to refund. A new campaign takes its
 * whole budget from the advertiser's wallet at once and waits as pending. Once active it can be
 * shown in chats, and counted views use up the budget. Stopping or rejecting it passes through
 * endCampaign, which books the unspent rest back. The amount spent is never stored but worked out
 * from views, price and budget by spentOn, so records, refunds and the end of a campaign agree.
 */
import type { AdCampaignRecord } from '../../src/lib/records';
import { type Dollars, dollars } from '../../src/lib/records/money';
import { demandOwner, entered, isTeam } from '../access';
import { flag, number, orNull, text } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import { memberCount } from '../views';
import { type Chat, inWorld, type World } from '../world';
import { logged } from './log';
import { bookInWallet, walletBalance } from './wallet';

/** How long an advertisement is shown before the next one. */
const AD_MS = 60_000;
const DAY = 86_400_000;
const LEAST_BUDGET = 5;

export interface Campaign {
  id: string;
  advertiser: string;
  title: string;
  body: string;
  /** The community that it leads to. */
  chat: string;
  status: 'pending' | 'active' | 'paused' | 'done' | 'rejected';
  budget: Dollars;
  /** The price of 1,000 views when it was submitted. */
  cpm: Dollars;
  views: number;
  note: string;
  createdAt: number;
}

/** Newest first. */
export const campaignsOf = inWorld(() => new Map<string, Campaign>());
/** Who has seen which advertisement on which day. */
const seenOf = inWorld(() => new Set<string>());

/**
 * Views are charged per thousand and capped at the budget. With a cpm of 2 and a budget of 10,
 * 2,500 views come to 5, and from 5,000 views on the result stays 10. The cap keeps a refund from
 * turning negative.
 */
const spentOn = ({ views, budget, cpm }: Campaign): Dollars =>
  dollars(Math.min(budget, (views * cpm) / 1000));

type Draft = Pick<Campaign, 'advertiser' | 'title' | 'chat' | 'budget'> & Partial<Campaign>;

export function addCampaign(world: World, draft: Draft): Campaign {
  // The draft is spread last, so it can override any default here. The cpm is copied from the
  // current pricing, so later price changes leave this campaign alone. The wallet isn't touched;
  // the caller books the budget.
  const campaign: Campaign = {
    id: world.newId('ad_'),
    body: '',
    status: 'pending',
    cpm: world.pricing.ads_cpm_usd,
    views: 0,
    note: '',
    createdAt: world.now(),
    ...draft,
  };
  campaignsOf(world).set(campaign.id, campaign);
  return campaign;
}

/** Ends the campaign and refunds the budget that is left. */
export function endCampaign(world: World, campaign: Campaign, status: 'done' | 'rejected') {
  // Callers must check the old status first, because nothing here remembers a refund and a second
  // call would book it again.
  campaign.status = status;
  const amount = dollars(campaign.budget - spentOn(campaign));
  if (amount > 0) {
    bookInWallet(world, campaign.advertiser, { kind: 'Ad refund', amount, note: campaign.title });
  }
}

function targetOf(world: World, { chat }: Campaign) {
  const target = world.chats.get(chat);
  // A chat that is gone still yields a record, with an empty title and no members.
  return {
    id: chat,
    title: target?.title ?? '',
    member_count: target ? memberCount(target) : 0,
  };
}

export const campaignRecord = (world: World, campaign: Campaign): AdCampaignRecord => ({
  id: campaign.id,
  title: campaign.title,
  body: campaign.body,
  status: campaign.status,
  target: targetOf(world, campaign),
  views: campaign.views,
  spent: spentOn(campaign),
  budget: campaign.budget,
  note: campaign.note,
});

/** The advertisement that a chat shows now; without one, a recommended community. */
function shownIn(world: World, chat: Chat, reader: string) {
  if (!chat.adsOn || world.features.ads !== true) return null;
  // An unknown chat also counts as new; the target check further down drops it.
  const isNew = (id: string) => !world.chats.get(id)?.members.has(reader);
  const running = [...campaignsOf(world).values()].filter(
    (one) => one.status === 'active' && one.chat !== chat.id && isNew(one.chat),
  );
  const recommended = [...world.chats.values()]
    .filter((one) => one.visibility === 'public' && one.kind === 'community' && isNew(one.id))
    .map(({ id, title, about }) => ({ id: `ad_${id}`, title, body: about, chat: id }));
  // Recommendations appear only when no running campaign suits this reader.
  const ads = running.length > 0 ? running : recommended;
  // The minute number picks the entry: in minute 7 with three entries, 7 % 3 is 1, so the second
  // is shown. With an empty list the index is NaN, which gives undefined and then null.
  const ad = ads[Math.floor(world.now() / AD_MS) % ads.length];
  const target = ad && world.chats.get(ad.chat);
  if (!target) return null;
  return {
    id: ad.id,
    title: ad.title,
    body: ad.body,
    target: {
      id: target.id,
      title: target.title,
      avatar_key: target.avatar,
      member_count: memberCount(target),
      format: target.format,
    },
  };
}

export const adRoutes = [
  route('GET', '/ads/info', {}, ({ world }) => ({
    enabled: world.features.ads === true,
    cpm_usd: world.pricing.ads_cpm_usd,
    owner_share_percent: world.pricing.ads_owner_share_percent,
  })),

  route('GET', '/ads', {}, ({ world, me }) => ({
    campaigns: [...campaignsOf(world).values()]
      .filter(({ advertiser }) => advertiser === me)
      .sort((a, b) => b.createdAt - a.createdAt)
      .map((campaign) => campaignRecord(world, campaign)),
  })),

  route(
    'POST',
    '/ads',
    {
      body: {
        title: text(0, 60),
        body: text(0, 200),
        budget_usd: orNull(number()),
        chat: text(1, 64),
      },
    },
    ({ world, me, body }) => {
      if (world.features.ads !== true) refuse(403, 'ads_disabled');
      const target = world.chats.get(body.chat);
      const member = target?.members.get(me);
      // Someone on the team may promote the chat whatever its visibility, an ordinary member only
      // if it isn't private.
      const mayPromote = isTeam(member) || (member && target?.visibility !== 'private');
      if (!mayPromote || body.title.trim() === '') refuse(400, 'bad_ad');
      // A missing amount counts as 0 and so fails the minimum below.
      const budget = dollars(body.budget_usd ?? 0);
      if (budget < LEAST_BUDGET) refuse(400, 'bad_budget');
      if (budget > walletBalance(world, me)) refuse(402, 'no_balance');
      addCampaign(world, { ...body, advertiser: me, budget });
      // A budget of 20 is booked as -20 now, before staff have approved anything.
      const amount = dollars(0 - budget);
      bookInWallet(world, me, { kind: 'Ad budget', amount, note: body.title });
    },
  ),

  route('POST', '/ads/:id/stop', {}, ({ world, me, at }) => {
    const campaign = campaignsOf(world).get(at.id);
    // Another person's campaign gets the same answer as an unknown one.
    if (campaign?.advertiser !== me) return refuse(404, 'not_found');
    // Finished campaigns are refused, which keeps the refund from being booked twice.
    if (!['pending', 'active', 'paused'].includes(campaign.status)) refuse(409, 'not_found');
    endCampaign(world, campaign, 'done');
  }),

  route('POST', '/ads/:id/view', { body: { chat: text(1, 64) } }, ({ world, me, at }) => {
    const campaign = campaignsOf(world).get(at.id);
    // One view counts per campaign, reader and day. Days are counted in whole from the epoch, so
    // they change at midnight UTC.
    const view = `${at.id} ${me} ${Math.floor(world.now() / DAY)}`;
    // Repeats and views of campaigns that aren't running are ignored without an error.
    if (campaign?.status !== 'active' || seenOf(world).has(view)) return;
    seenOf(world).add(view);
    campaign.views += 1;
    // The budget is used up at this point, so there is nothing to refund and endCampaign isn't
    // needed.
    if (spentOn(campaign) >= campaign.budget) campaign.status = 'done';
  }),

  route('PUT', '/chats/:id/ads', { body: { enabled: flag } }, ({ world, me, at, body }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    // In a paid chat the switch can be turned neither on nor off.
    if (chat.paid) refuse(403, 'forbidden');
    chat.adsOn = body.enabled;
    logged(world, chat, member, 'settings', { detail: { ads_allowed: body.enabled } });
    chatChanged(world, chat);
  }),

  route('GET', '/chats/:id/ad', {}, ({ world, me, at }) => ({
    ad: shownIn(world, entered(world, at.id, me).chat, me),
  })),
];
