import type { World } from '../../world';
import { avatar } from '../scenery';

/** Who runs several, one or none, with and without a picture. */
export function companies(world: World) {
  const all = [
    {
      id: 'br_bayan',
      name: 'البيان المالي',
      handle: 'albayan_fin',
      avatar: avatar(world, 77),
      verified: true,
      about: 'تعليم وتحليل مالي باللغة العربية',
      managers: ['u_layla'],
    },
    {
      id: 'br_darkroom',
      name: 'Darkroom & Daughters',
      handle: 'darkroom',
      avatar: avatar(world, 31),
      verified: false,
      about: 'Film, paper, chemistry, and somebody who answers the phone.',
      managers: ['u_sam', 'u_layla'],
    },
    {
      id: 'br_walks',
      name: 'The Northern Society for Long Walks and Short Speeches',
      handle: 'northern_society_long_walks',
      avatar: null,
      verified: false,
      about: 'Sundays, whatever the weather.',
      managers: ['u_sam', 'u_omar'],
    },
  ];
  for (const company of all) world.brands.set(company.id, company);
}
