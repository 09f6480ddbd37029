import { Avatar } from '../kit';

interface PrivateRequestAvatarProps {
  name: string;
  uri: string | null | undefined;
}

/** Who has written to the team. */
export const PrivateRequestAvatar = ({ name, uri }: PrivateRequestAvatarProps) => (
  <Avatar isPrivate size={44} name={name} uri={uri} />
);
