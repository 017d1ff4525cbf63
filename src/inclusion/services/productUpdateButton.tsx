/*
 * Offers an update and follows it with a dialog until the request is answered, fails or the user
 * closes the dialog. `#update` sets the state for the start and for a failure, and `#close` serves
 * both success and the user's closing. The `products` store can end the dialog earlier.
 */
import { log } from '../../log/log.ts';
import { isUpdateOnShc, updateProduct } from '../../plugins/productOperations.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { UpdatingProductModal } from './productModals.tsx';

interface ProductUpdateButtonProps {
  /** Without it all products are updated. */
  productType?: string;
  buttonName?: string;
  title?: string;
  description?: string;
}

interface State {
  showModal: boolean;
  buttonVisible: boolean;
  hasFailed: boolean;
}

/** Once the update was asked for, the button has done its work: the unit takes its time. */
export class ProductUpdateButton extends StoreConnectedPage<ProductUpdateButtonProps, State> {
  constructor(props: ProductUpdateButtonProps) {
    super(props);
    this.state = { showModal: false, buttonVisible: true, hasFailed: false };
    this.observe('products', () => {
      // Only the dialog goes when `isUpdateOnShc` confirms the update while the request is still
      // open. The button is left to `#update`, which hides it on success.
      if (this.state.showModal && isUpdateOnShc(this.props.productType)) this.setState({ showModal: false });
    });
  }

  #update = async () => {
    this.setState({ showModal: true, hasFailed: false });
    try {
      await this.whileHere(updateProduct(this.props.productType));
      this.#close();
    } catch (error) {
      log.warn('The update could not be started', error);
      // Brings the button back even if the user has closed the dialog in the meantime, so that the
      // update can be asked for again.
      this.setState({ showModal: false, buttonVisible: true, hasFailed: true });
    }
  };

  /**
   * Hides the button along with the dialog. When the user closes it, the request goes on.
   */
  #close = () => this.setState({ showModal: false, buttonVisible: false });

  override render() {
    const { showModal, buttonVisible, hasFailed } = this.state;
    const { buttonName, title, description } = this.props;
    return (
      <>
        {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        {buttonVisible && (
          <div className="form_buttons list_item">
            <Button onClick={() => void this.#update()}>
              {buttonName ?? coreLocalise('UpdateButtonTag')}
            </Button>
          </div>
        )}
        <UpdatingProductModal
          show={showModal}
          title={title}
          description={description}
          onCancel={this.#close}
        />
      </>
    );
  }
}
