import type { UserHomeArgs } from '../../common/route-arguments/people-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { OwnHome } from './own-home'
import { OwnHomeController } from './own-home-controller'
import { PublicHome } from './public-home'
import { PublicHomeController } from './public-home-controller'

type Controller = OwnHomeController | PublicHomeController

const UserHomePage = ({ controller }: PageProps<Controller>) =>
  controller instanceof OwnHomeController ? <OwnHome controller={controller} /> : <PublicHome controller={controller} />

export default pageModule({
  page: UserHomePage,
  controller: ({ userId }: UserHomeArgs): Controller =>
    userId === null ? new OwnHomeController() : new PublicHomeController(userId),
})
