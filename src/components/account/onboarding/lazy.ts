// Most starts show none of these pages, so they are fetched when one is needed.
import { lazyView } from "components/frame/page/pieces";

const views = () => import("components/account/onboarding/views");

export const InviteEditorsPage = lazyView(async () => (await views()).InviteEditorsPage);
export const JoinWorkspacePage = lazyView(async () => (await views()).JoinWorkspacePage);
export const MarketingSubscribeCard = lazyView(async () => (await views()).MarketingSubscribeCard);
export const NewWorkspacePage = lazyView(async () => (await views()).NewWorkspacePage);
export const SelfSegmentationCard = lazyView(async () => (await views()).SelfSegmentationCard);
